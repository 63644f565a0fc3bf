import { Component, inject, input, linkedSignal, untracked } from '@angular/core';
import { Session } from '@app/services/session/session';
import { isPast } from '@app/services/today';
import { ReportCardsComponent, ReportPresentation } from '../report-cards.component';
import { ExpiringDevice, expiryTitles } from './expiry';

/** Shows the results of a subscription search. Reads them from the session. */
@Component({
  selector: 'app-subscription-report',
  imports: [ReportCardsComponent],
  template: `<app-report-cards [report]="expiries()" [presentation]="presentation" />`,
})
export class SubscriptionReportComponent {
  private readonly session = inject(Session);

  /** The page's search results. Only used as a trigger: when they change, we read the stored results again. */
  readonly reportData = input<readonly ExpiringDevice[]>();
  protected readonly expiries = linkedSignal({
    source: this.reportData,
    computation: () => untracked(() => this.readStoredResult()),
  });

  protected readonly presentation: ReportPresentation<ExpiringDevice> = {
    getHeading: ({ plateNo, vin }) => plateNo || vin,
    getDetails: device => [
      { label: 'Expires', text: device.warrantyExpiryDate, isOverdue: isPast(device.warrantyExpiryDate) },
      { label: 'Company', text: device.companyName },
      { label: 'Contact', text: device.contactNo },
      { label: 'E-mail', text: device.email },
      { label: 'IMEI', text: device.imeiNo },
      { label: 'SIM', text: device.simCardNo },
      { label: 'Last data', text: device.lastTrans },
      { label: 'Status', text: device.status },
    ],
    columnTitles: expiryTitles,
    pdfFileName: 'Subscription Report.pdf',
  };

  private readStoredResult() {
    const storedResult = this.session.getData('SubscriptionDatas');
    return Array.isArray(storedResult) ? (storedResult as ExpiringDevice[]) : [];
  }
}
