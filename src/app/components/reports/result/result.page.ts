import { Component, computed, inject, input } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { Report } from '../report';
import { LastReport } from '../report-answers';
import { ReportResultComponent } from './report-result.component';

/** The answer to the last report, on a phone. */
@Component({
  selector: 'app-result',
  imports: [PageComponent, ReportResultComponent],
  template: `
    <app-page fills [heading]="plateNo() === 'null' ? 'Reports' : plateNo()">
      @if (report(); as report) {
        @if (answer(); as answer) {
          <app-report-result [report]="report" [answer]="answer" />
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
  private readonly answers = inject(LastReport);

  readonly plateNo = input('null');
  readonly route = input('');
  /** All that the application has. */
  readonly reports = input.required<readonly Report[]>();

  protected readonly report = computed(() => this.reports().find(({ route }) => route === this.route()));
  protected readonly answer = computed(() => {
    const report = this.report();
    return report && this.answers.find(this.plateNo(), report);
  });
}
