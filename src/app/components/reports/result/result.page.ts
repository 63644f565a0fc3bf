import { Component, computed, inject, input } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { Report } from '../report';
import { LastReport } from '../last-report';
import { ReportResultComponent } from './report-result.component';

/**
 * Shows the result of the most recent report on a page of its own. Phones open this page once a report has loaded,
 * while desktops show the result below the form.
 */
@Component({
  selector: 'app-result',
  imports: [PageComponent, ReportResultComponent],
  template: `
    <app-page fills [heading]="plateNo() === 'null' ? 'Reports' : plateNo()">
      @if (report(); as report) {
        @if (data(); as data) {
          <app-report-result [report]="report" [data]="data" />
        } @else {
          <p>{{ report.title }}: please run this report again.</p>
        }
      } @else {
        <p>There is no such report.</p>
      }
    </app-page>
  `,
  styles: 'p { padding: 16px }',
})
export class ResultPage {
  private readonly lastReport = inject(LastReport);

  readonly plateNo = input('null');
  readonly route = input('');
  /** The reports this page can show. `route` selects one of them. */
  readonly reports = input.required<readonly Report[]>();

  protected readonly report = computed(() => this.reports().find(({ route }) => route === this.route()));
  /**
   * `undefined` if the result isn't available, for example because the user has since run another report, or the same
   * one for another vehicle.
   */
  protected readonly data = computed(() => {
    const report = this.report();
    return report && this.lastReport.find(this.plateNo(), report);
  });
}
