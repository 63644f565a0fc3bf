import { Component, input } from '@angular/core';
import { isPast } from '@app/services/today';
import { ReportCardsComponent, ReportLook } from '../report-cards.component';
import { Installation, titles } from './installation';

/** The installed devices as cards. */
@Component({
  selector: 'app-sales-card',
  imports: [ReportCardsComponent],
  template: `<app-report-cards [report]="reportData()" [look]="look" />`,
})
export class SalesCardComponent {
  readonly reportData = input.required<readonly Installation[]>();

  protected readonly look: ReportLook<Installation> = {
    heading: ({ PlateNo, Vin }) => PlateNo || Vin,
    facts: sale => [
      { name: 'Company', text: sale.CompanyName },
      { name: 'Contact', text: sale.ContactNo },
      { name: 'Device', text: [sale.ManufacturerName, sale.ModelName].filter(Boolean).join(' ') },
      { name: 'SIM', text: sale.SimCardNo },
      { name: 'First data', text: sale.InitialTrans },
      { name: 'Last data', text: sale.LastTrans },
      { name: 'Warranty', text: sale.WarrantyExpiryDate, isOver: isPast(sale.WarrantyExpiryDate) },
      { name: 'Expires', text: sale.ExpiredDate, isOver: isPast(sale.ExpiredDate) },
    ],
    titles,
    pdf: 'Sales Report.pdf',
  };
}
