import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CardComponent, CardDetail } from '@app/blocks/card/card.component';
import { Popups } from '@app/blocks/popup/popups';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { isoDate } from '@app/services/dates';
import { ExportExcelService } from '@app/services/export/export-excel.service';
import { ExportWriter } from '@app/services/export/export-writer';
import { PdfLogoService } from '@app/services/export/pdf-logo.service';
import { saveAndOpen } from '@app/services/phone/files';
import { formatDeviceCount } from '../shared/cards/device-count';
import { RenewalPage, DeviceToRenew } from '../shared/vehicles/renewal.page';

/** Describes how a report presents its devices, on cards and in exported files. */
export interface ReportLook<T> {
  heading: (device: T) => string;
  facts: (device: T) => CardDetail[];
  /** Column titles in the exported files, by field. */
  titles: Record<keyof T & string, string>;
  /** Name of the PDF file. */
  pdf: string;
}

/** Shows a report as cards. More cards appear as the user scrolls, but exported files contain the whole report. */
@Component({
  selector: 'app-report-cards',
  imports: [CardComponent, IonButton, IonIcon, ScrollEndComponent],
  template: `
    <header>
      <h2>{{ deviceCount(report()) }}</h2>
      <ion-button class="tool" fill="outline" (click)="saveSheet()">
        <ion-icon slot="start" name="download-outline" aria-hidden="true" /> Excel
      </ion-button>
      <ion-button class="tool" fill="outline" (click)="savePdf()">
        <ion-icon slot="start" name="download-outline" aria-hidden="true" /> PDF
      </ion-button>
    </header>
    <div class="cards">
      @for (device of report().slice(0, count()); track $index) {
        <app-card [heading]="look().heading(device)" [details]="look().facts(device)">
          @let isRenewed = renewed().has(device);
          <ion-button class="tool" fill="outline" [disabled]="isRenewed" (click)="renew(device)">
            {{ isRenewed ? 'Renewed' : 'Renew' }}
          </ion-button>
        </app-card>
      }
    </div>
    <app-scroll-end [(count)]="count" [total]="report().length" [step]="12" />
  `,
  styles: `
    header {
      display: flex;
      align-items: center;
      gap: 8px;
      margin-bottom: 8px;
    }

    h2 {
      flex: 1;
    }

    .cards {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(288px, 1fr));
      gap: 8px;
    }
  `,
})
export class ReportCardsComponent<T extends DeviceToRenew> {
  private readonly excel = inject(ExportExcelService);
  private readonly logos = inject(PdfLogoService);
  private readonly popups = inject(Popups);
  private readonly writer = inject(ExportWriter);

  readonly report = input.required<readonly T[]>();
  readonly look = input.required<ReportLook<T>>();

  protected readonly deviceCount = formatDeviceCount;
  protected readonly count = linkedSignal({ source: this.report, computation: () => 12 });

  /** Devices that were renewed on this page. The report itself still contains their previous expiry dates. */
  protected readonly renewed = signal<ReadonlySet<T>>(new Set());

  private readonly file = computed(() => {
    const { titles } = this.look();
    const fields = Object.keys(titles) as (keyof T & string)[];
    const rows = this.report().map((device, i) => [i + 1, ...fields.map(field => device[field])]);
    return { head: ['SNo', ...fields.map(field => titles[field])], rows };
  });

  protected async renew(value: T) {
    if (await this.popups.open(RenewalPage, { value })) this.renewed.update(renewed => new Set(renewed).add(value));
  }

  protected saveSheet() {
    const { head: headers, rows: data } = this.file();
    void this.excel.exportExcel({ title: 'Subscription', headers, data });
  }

  protected async savePdf() {
    const [year, month, day] = isoDate().split('-');
    const { head, rows } = this.file();
    const content = await this.writer.write({
      pdf: {
        format: 'a1',
        texts: [
          { text: 'Subscription List', x: 280, y: 20, size: 12 },
          { text: `${month}/${day}/${year}`, x: 490, y: 20, size: 12 },
        ],
        logo: { picture: this.logos.imgdata['Qentadorvask'], x: 30, y: 1, width: 55, height: 25 },
        table: { head, rows, size: 10, top: 32 },
      },
    });
    if (content) await saveAndOpen(content, this.look().pdf);
  }
}
