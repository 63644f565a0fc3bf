import { Component, input } from '@angular/core';
import { isPast } from '@app/services/today';
import { ReportCardsComponent, ReportPresentation } from '../report-cards.component';
import { InstalledDevice, installationTitles } from './installation';

@Component({
  selector: 'app-sales-card',
  imports: [ReportCardsComponent],
  template: `<app-report-cards [report]="reportData()" [presentation]="presentation" />`,
})
export class SalesCardComponent {
  readonly reportData = input.required<readonly InstalledDevice[]>();

  protected readonly presentation: ReportPresentation<InstalledDevice> = {
    getHeading: ({ PlateNo, Vin }) => PlateNo || Vin,
    getDetails: installation => [
      { label: 'Company', text: installation.CompanyName },
      { label: 'Contact', text: installation.ContactNo },
      { label: 'Device', text: [installation.ManufacturerName, installation.ModelName].filter(Boolean).join(' ') },
      { label: 'SIM', text: installation.SimCardNo },
      { label: 'First data', text: installation.InitialTrans },
      { label: 'Last data', text: installation.LastTrans },
      { label: 'Warranty', text: installation.WarrantyExpiryDate, isOverdue: isPast(installation.WarrantyExpiryDate) },
      { label: 'Expires', text: installation.ExpiredDate, isOverdue: isPast(installation.ExpiredDate) },
    ],
    columnTitles: installationTitles,
    pdfFileName: 'Sales Report.pdf',
  };
}
