import { Component, inject, signal } from '@angular/core';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { Period, ReportSearchComponent } from '../report-search.component';
import { InstalledDevice } from './installation';
import { SalesCardComponent } from './sales-card.component';

/** Lists the devices that were installed in customers' vehicles within a date range. */
@Component({
  selector: 'app-sales-report',
  imports: [NodataImageComponent, PageComponent, ReportSearchComponent, SalesCardComponent],
  template: `
    <app-page hasScrollArrows back="/dashboard" heading="Sales report">
      <app-report-search [buildRequest]="buildRequest" (reportLoaded)="showReport($event)" />
      @if (report(); as report) {
        <app-sales-card [reportData]="report" />
      } @else {
        <app-nodata-image>Choose a period to see the devices that were installed in it.</app-nodata-image>
      }
    </app-page>
  `,
})
export class SalesReportPage {
  private readonly suffix = inject(DealerSession).dealer.companySuffix;

  protected readonly buildRequest = (period: Period) =>
    post('/device/installationreport', { ...period, suffix: this.suffix });
  protected readonly report = signal<readonly InstalledDevice[] | undefined>(undefined);

  /** Shows a new report. If it's empty, we keep showing the previous one. */
  protected showReport(report: readonly InstalledDevice[]) {
    if (report.length) this.report.set(report);
  }
}
