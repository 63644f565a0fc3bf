import { Component } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { SubscriptionReportComponent } from './subscription-report.component';

/** Shows the result of the last subscription search on a page of its own. */
@Component({
  selector: 'app-subscription-list',
  imports: [PageComponent, SubscriptionReportComponent],
  template: `<app-page hasScrollArrows heading="Subscription list"><app-subscription-report /></app-page>`,
})
export class SubscriptionListPage {}
