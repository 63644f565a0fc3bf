import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CardComponent, Fact } from '@app/blocks/card/card.component';
import { Popups } from '@app/blocks/popup/popups';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { dayText } from '@app/services/dates';
import { ExportExcelService } from '@app/services/export/export-excel.service';
import { ExportWriter } from '@app/services/export/export-writer';
import { PdfLogoService } from '@app/services/export/pdf-logo.service';
import { saveAndOpen } from '@app/services/phone/files';
import { RenewalPage } from '../../shared/vehicles/renewal.page';
import { exportRows, head, Installation } from './installation';

const step = 12;

/** The report as cards, of which more appear on scrolling. The exports hold the whole report. */
@Component({
  selector: 'app-sales-card',
  imports: [CardComponent, IonButton, IonIcon, ScrollEndComponent],
  template: `
    <header>
      <h2>{{ reportData().length }} {{ reportData().length === 1 ? 'device' : 'devices' }}</h2>
      <ion-button class="tool" fill="outline" (click)="saveSheet()">
        <ion-icon slot="start" name="download-outline" aria-hidden="true" /> Excel
      </ion-button>
      <ion-button class="tool" fill="outline" (click)="savePdf()">
        <ion-icon slot="start" name="download-outline" aria-hidden="true" /> PDF
      </ion-button>
    </header>
    <div class="cards">
      @for (sale of shown(); track $index) {
        <app-card [heading]="sale.PlateNo || sale.Vin" [facts]="factsOf(sale)">
          <ion-button class="tool" fill="outline" (click)="renew(sale)">Renew</ion-button>
        </app-card>
      }
    </div>
    @if (shown().length < reportData().length) {
      <app-scroll-end (reached)="count.set(count() + step)" />
    }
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
export class SalesCardComponent {
  private readonly excel = inject(ExportExcelService);
  private readonly logos = inject(PdfLogoService);
  private readonly popups = inject(Popups);
  private readonly writer = inject(ExportWriter);

  readonly reportData = input.required<readonly Installation[]>();

  protected readonly step = step;
  protected readonly count = linkedSignal({ source: this.reportData, computation: () => step });
  protected readonly shown = computed(() => this.reportData().slice(0, this.count()));

  protected factsOf(sale: Installation): Fact[] {
    return [
      { name: 'Company', text: sale.CompanyName },
      { name: 'Contact', text: sale.ContactNo },
      { name: 'Device', text: [sale.ManufacturerName, sale.ModelName].filter(Boolean).join(' ') },
      { name: 'SIM', text: sale.SimCardNo },
      { name: 'First data', text: sale.InitialTrans },
      { name: 'Last data', text: sale.LastTrans },
      { name: 'Warranty', text: sale.WarrantyExpiryDate, isOver: sale.WarrantyExpiryDate < dayText() },
      { name: 'Expires', text: sale.ExpiredDate, isOver: sale.ExpiredDate < dayText() },
    ];
  }

  protected renew(value: Installation) {
    void this.popups.open(RenewalPage, { value });
  }

  protected saveSheet() {
    void this.excel.exportExcel({ title: 'Subscription', headers: head, data: exportRows(this.reportData()) });
  }

  protected async savePdf() {
    const [year, month, day] = dayText().split('-');
    const content = await this.writer.write({
      pdf: {
        format: 'a1',
        texts: [
          { text: 'Subscription List', x: 280, y: 20, size: 12 },
          { text: `${month}/${day}/${year}`, x: 490, y: 20, size: 12 },
        ],
        logo: { picture: this.logos.imgdata['Qentadorvask'], x: 30, y: 1, width: 55, height: 25 },
        table: { head, rows: exportRows(this.reportData()).map(row => row.map(String)), size: 10, top: 32 },
      },
    });
    if (content) await saveAndOpen(content, 'Sales Report.pdf');
  }
}
