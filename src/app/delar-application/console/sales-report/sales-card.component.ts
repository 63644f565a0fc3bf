import { Component, input } from '@angular/core';
import { isPast } from '@app/services/today';
import { ReportCardsComponent, ReportLook } from '../report-cards.component';
import { Installation, titles } from './installation';

/** Shows the installed devices as cards. */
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
      { label: 'Company', text: sale.CompanyName },
      { label: 'Contact', text: sale.ContactNo },
      { label: 'Device', text: [sale.ManufacturerName, sale.ModelName].filter(Boolean).join(' ') },
      { label: 'SIM', text: sale.SimCardNo },
      { label: 'First data', text: sale.InitialTrans },
      { label: 'Last data', text: sale.LastTrans },
      { label: 'Warranty', text: sale.WarrantyExpiryDate, isOverdue: isPast(sale.WarrantyExpiryDate) },
      { label: 'Expires', text: sale.ExpiredDate, isOverdue: isPast(sale.ExpiredDate) },
    ],
    titles,
    pdf: 'Sales Report.pdf',
  };
}
