import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { FieldComponent } from '@app/blocks/form/form-parts';
import { Popups } from '@app/blocks/popup/popups';
import { phoneLayout } from '@app/services/phone/device';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { allReports } from './catalogue';
import { findOfferedReports } from './offered-reports';
import { Report } from './report';
import { ReportsFormPage } from './reports-form.page';
import { VtsReportFormComponent } from './vts-report-form.component';

/** Title of the report that is selected each time the user selects another vehicle. */
const firstReportOfNewVehicle = 'Overall summary report';

/**
 * The reports that the user may open. Desktops show the form of the selected report beside the list; in a narrow
 * window, the list becomes the form's first field. Phones, and users with the menu entry "new-report", open the form in
 * a popup.
 */
@Component({
  selector: 'app-vts-reports',
  imports: [FieldComponent, VtsReportFormComponent],
  template: `
    <ul [class.full]="!selectedReport()">
      @for (report of reports(); track report.title) {
        <li>
          <button
            type="button"
            [attr.aria-current]="report === selectedReport()"
            (click)="openForm(report, { focusesForm: isKeyboardClick($event) })"
          >
            {{ report.title }}
          </button>
        </li>
      } @empty {
        <li>No reports</li>
      }
    </ul>
    @if (selectedReport(); as report) {
      <app-vts-report-form [report]="report" [plateNo]="plateNo()" (resultLoaded)="hasResult.set(true)">
        <app-field label="Report" [required]="true">
          <select #choice (change)="openForm(reports()[choice.selectedIndex])">
            @for (option of reports(); track option.title) {
              <option [selected]="option === report">{{ option.title }}</option>
            }
          </select>
        </app-field>
      </app-vts-report-form>
    }
  `,
  styleUrl: './vts-reports.component.css',
  host: { '[class.has-result]': 'hasResult()' },
})
export class VtsReportsComponent {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly popups = inject(Popups);
  private readonly rights = inject(Rights);
  private readonly session = inject(Session);

  /** Plate number of the vehicle that the reports are about; "null" for the whole fleet. */
  readonly plateNo = input('null');
  /** All reports of this edition. The user's menu determines which of them are offered. */
  readonly allReports = input(allReports);

  protected readonly reports = computed(() =>
    findOfferedReports(this.session.getData('mainMenu') ?? [], this.allReports()),
  );

  /** Whether the form is on this page, not in a popup. */
  private readonly isFormOnPage = computed(() => !phoneLayout.matches && !this.rights.can('new-report'));
  /**
   * Report whose form is on the page. At first, this is the first report. After a change of the vehicle, it is the
   * overall summary. `undefined` if forms open in a popup.
   */
  protected readonly selectedReport = linkedSignal<{ plateNo: string; isFormOnPage: boolean }, Report | undefined>({
    source: () => ({ plateNo: this.plateNo(), isFormOnPage: this.isFormOnPage() }),
    computation: ({ plateNo, isFormOnPage }, previous) => {
      if (!isFormOnPage) return undefined;
      const [firstReport] = this.reports();
      const hasVehicleChanged = !!previous && previous.source.plateNo !== plateNo;
      if (!hasVehicleChanged) return firstReport;
      return this.reports().find(({ title }) => title === firstReportOfNewVehicle) ?? firstReport;
    },
  });

  /** Whether there has been a result. From then on, the list of reports is small, to leave room for results. */
  protected readonly hasResult = signal(false);

  /** Browsers count the clicks of a mouse or finger in `detail`. It is 0 for clicks by keyboard. */
  protected isKeyboardClick(event: MouseEvent) {
    return event.detail === 0;
  }

  protected openForm(report: Report, { focusesForm = false } = {}) {
    if (!this.isFormOnPage()) {
      void this.popups.open(ReportsFormPage, { report, plateNo: this.plateNo() });
      return;
    }
    this.selectedReport.set(report);
    if (focusesForm) afterNextRender(() => this.focusFirstField(), { injector: this.injector });
  }

  private focusFirstField() {
    const fields = [...this.element.querySelectorAll<HTMLElement>('form :is(input, select):enabled')];
    fields.find(field => field.checkVisibility())?.focus();
  }
}
