import { Component } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { SubscriptionReportComponent } from './subscription-report.component';

/** Shows the results of the last subscription search on a separate page. */
@Component({
  selector: 'app-subscription-list',
  imports: [PageComponent, SubscriptionReportComponent],
  template: `<app-page hasScrollArrows heading="Subscription list"><app-subscription-report /></app-page>`,
})
export class SubscriptionListPage {}
