import { Component, inject, signal } from '@angular/core';
import { FieldComponent } from '@app/blocks/form/field.component';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { addDays, isoDate } from '@app/services/dates';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { Session } from '@app/services/session/session';
import { today } from '@app/services/today';
import { Days, ReportSearchComponent } from '../report-search.component';
import { Expiry } from './expiry';
import { SubscriptionReportComponent } from './subscription-report.component';

/** Shows the customers' devices whose subscription ends in a range of dates. */
@Component({
  selector: 'app-subscription',
  imports: [FieldComponent, NodataImageComponent, PageComponent, ReportSearchComponent, SubscriptionReportComponent],
  template: `
    <app-page back="/dashboard" heading="Subscription">
      <app-report-search #search [request]="request" (answered)="keep($event)">
        <app-field label="Or starting today">
          <select #count [value]="chosen(search.days())" (change)="choose(+count.value, search)">
            <option value="" disabled>Days</option>
            @for (each of subscriptionDays; track each) {
              <option [value]="each">{{ each }} days</option>
            }
          </select>
        </app-field>
      </app-report-search>
      @if (found(); as found) {
        <app-subscription-report [reportData]="found" />
      } @else {
        <app-nodata-image>Choose a period to see the subscriptions that end in it.</app-nodata-image>
      }
    </app-page>
  `,
  styles: `
    app-field {
      flex: 0 1 200px;
    }
  `,
})
export class SubscriptionPage {
  private readonly session = inject(Session);
  private readonly suffix = inject(DealerSession).dealer.companySuffix;

  protected readonly subscriptionDays = [45, 30, 15];
  protected readonly found = signal<readonly Expiry[] | undefined>(undefined);

  protected readonly request = ({ fromDate, toDate }: Days) =>
    post('/global/getExpiryList', { fromExpiryDate: fromDate, toExpiryDate: toDate, suffix: this.suffix });

  /**
   * Stores a search result for the page "Subscription list". If it is empty, this page still shows the previous one.
   */
  protected keep(expiries: readonly Expiry[]) {
    this.session.write('SubscriptionDatas', expiries);
    if (expiries.length) this.found.set(expiries);
  }

  protected choose(count: number, search: ReportSearchComponent<Expiry>) {
    search.days.set(fromToday(count));
    if (this.found()) void search.load();
  }

  protected chosen({ fromDate, toDate }: Days) {
    const isChosen = (count: number) => fromDate === today() && toDate === fromToday(count).toDate;
    return this.subscriptionDays.find(isChosen) ?? '';
  }
}

const fromToday = (count: number): Days => ({ fromDate: isoDate(), toDate: isoDate(addDays(new Date(), count)) });
