import { Component, inject, signal } from '@angular/core';
import { FieldComponent } from '@app/blocks/form/field.component';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { addDays, toIsoDate } from '@app/services/dates';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { Session } from '@app/services/session/session';
import { today } from '@app/services/today';
import { Period, ReportSearchComponent } from '../report-search.component';
import { ExpiringDevice } from './expiry';
import { SubscriptionReportComponent } from './subscription-report.component';

/** Lists customers' devices whose subscriptions end within a date range. */
@Component({
  selector: 'app-subscription',
  imports: [FieldComponent, NodataImageComponent, PageComponent, ReportSearchComponent, SubscriptionReportComponent],
  template: `
    <app-page hasScrollArrows back="/dashboard" heading="Subscription">
      <app-report-search #search [buildRequest]="buildRequest" (reportLoaded)="storeResult($event)">
        <app-field label="Or starting today">
          <select
            #dayCountField
            [value]="findDayCount(search.period())"
            (change)="selectDayCount(+dayCountField.value, search)"
          >
            <option value="" disabled>Days</option>
            @for (dayCount of subscriptionDays; track dayCount) {
              <option [value]="dayCount">{{ dayCount }} days</option>
            }
          </select>
        </app-field>
      </app-report-search>
      @if (shownResult(); as result) {
        <app-subscription-report [reportData]="result" />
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
  protected readonly shownResult = signal<readonly ExpiringDevice[] | undefined>(undefined);

  protected readonly buildRequest = ({ fromDate, toDate }: Period) =>
    post('/global/getExpiryList', { fromExpiryDate: fromDate, toExpiryDate: toDate, suffix: this.suffix });

  /**
   * Stores the search results in the session, where this page's report and the "Subscription list" page read them. If
   * the search found nothing, this page keeps showing the previous results.
   */
  protected storeResult(expiries: readonly ExpiringDevice[]) {
    this.session.write('SubscriptionDatas', expiries);
    if (expiries.length) this.shownResult.set(expiries);
  }

  /**
   * Sets the period to start today and end `dayCount` days later. If results are already shown, reloads them for the
   * new period.
   */
  protected selectDayCount(dayCount: number, search: ReportSearchComponent<ExpiringDevice>) {
    search.period.set(buildPeriodFromToday(dayCount));
    if (this.shownResult()) void search.load();
  }

  /** Returns the option that matches the period, or an empty string if none does. */
  protected findDayCount({ fromDate, toDate }: Period) {
    if (fromDate !== today()) return '';
    return this.subscriptionDays.find(dayCount => toDate === buildPeriodFromToday(dayCount).toDate) ?? '';
  }
}

const buildPeriodFromToday = (dayCount: number): Period => ({
  fromDate: toIsoDate(),
  toDate: toIsoDate(addDays(new Date(), dayCount)),
});
