import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CardComponent, CardDetail } from '@app/blocks/card/card.component';
import { Popups } from '@app/blocks/popup/popups';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { toIsoDate } from '@app/services/dates';
import { ExportExcelService } from '@app/services/export/export-excel.service';
import { ExportWriter } from '@app/services/export/export-writer';
import { PdfLogoService } from '@app/services/export/pdf-logo.service';
import { saveAndOpen } from '@app/services/phone/files';
import { formatDeviceCount } from '../shared/cards/device-count';
import { RenewalPage, DeviceToRenew } from '../shared/vehicles/renewal.page';

/** Heading of the exported PDFs, even for the sales report. */
const pdfHeading = 'Subscription List';

/** How to present a report's devices, both on cards and in exported files. */
export interface ReportPresentation<T> {
  getHeading: (device: T) => string;
  getDetails: (device: T) => CardDetail[];
  /** Column titles for exported files, keyed by field. The columns are exported in this order. */
  columnTitles: Record<keyof T & string, string>;
  pdfFileName: string;
}

/** Number of cards to show at first, and to add each time the user scrolls near the end of the list. */
const cardsPerStep = 12;

/** Shows a report as cards. More cards appear as the user scrolls, but exported files contain the whole report. */
@Component({
  selector: 'app-report-cards',
  imports: [CardComponent, IonButton, IonIcon, ScrollEndComponent],
  template: `
    <header>
      <h2>{{ formatDeviceCount(report()) }}</h2>
      <ion-button class="tool" fill="outline" (click)="exportSpreadsheet()">
        <ion-icon slot="start" name="download-outline" aria-hidden="true" /> Excel
      </ion-button>
      <ion-button class="tool" fill="outline" (click)="exportPdf()">
        <ion-icon slot="start" name="download-outline" aria-hidden="true" /> PDF
      </ion-button>
    </header>
    <div class="cards">
      @for (device of report().slice(0, shownCount()); track $index) {
        <app-card [heading]="presentation().getHeading(device)" [details]="presentation().getDetails(device)">
          @let isRenewed = renewedDevices().has(device);
          <ion-button class="tool" fill="outline" [disabled]="isRenewed" (click)="renew(device)">
            {{ isRenewed ? 'Renewed' : 'Renew' }}
          </ion-button>
        </app-card>
      }
    </div>
    <app-scroll-end [(count)]="shownCount" [total]="report().length" [step]="cardsPerStep" />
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
  readonly presentation = input.required<ReportPresentation<T>>();

  protected readonly formatDeviceCount = formatDeviceCount;
  protected readonly cardsPerStep = cardsPerStep;
  protected readonly shownCount = linkedSignal({ source: this.report, computation: () => cardsPerStep });

  /** Devices renewed from this list. The report itself isn't updated and still has their old expiry dates. */
  protected readonly renewedDevices = signal<ReadonlySet<T>>(new Set());

  /** The whole report as a table for export. The first column is the row number. */
  private readonly exportTable = computed(() => {
    const { columnTitles } = this.presentation();
    const fields = Object.keys(columnTitles) as (keyof T & string)[];
    return {
      headers: ['SNo', ...fields.map(field => columnTitles[field])],
      rows: this.report().map((device, i) => [i + 1, ...fields.map(field => device[field])]),
    };
  });

  protected async renew(device: T) {
    const successText = await this.popups.open(RenewalPage, { value: device });
    if (successText) this.renewedDevices.update(devices => new Set(devices).add(device));
  }

  protected exportSpreadsheet() {
    const { headers, rows } = this.exportTable();
    void this.excel.exportExcel({ title: 'Subscription', headers, data: rows });
  }

  protected async exportPdf() {
    const { headers, rows } = this.exportTable();
    const [year, month, day] = toIsoDate().split('-');
    const pdf = await this.writer.write({
      pdf: {
        format: 'a1',
        texts: [
          { text: pdfHeading, x: 280, y: 20, size: 12 },
          { text: `${month}/${day}/${year}`, x: 490, y: 20, size: 12 },
        ],
        logo: { picture: this.logos.imgdata['Qentadorvask'], x: 30, y: 1, width: 55, height: 25 },
        table: { head: headers, rows, size: 10, top: 32 },
      },
    });
    if (pdf) await saveAndOpen(pdf, this.presentation().pdfFileName);
  }
}
