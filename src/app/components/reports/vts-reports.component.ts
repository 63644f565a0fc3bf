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

/** Title of the report we select when `plateNo` changes. */
const firstReportOfNewVehicle = 'Overall summary report';

/**
 * Lists the reports that are available to the user. On desktops, the selected report's form appears next to the list.
 * In a narrow window, a dropdown in the form replaces the list. On phones, and for users with the "new-report" right,
 * forms open in a popup.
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

  /** Plate number if the reports are limited to one vehicle, or the string "null" for the whole fleet. */
  readonly plateNo = input('null');
  /** The reports that this page can offer. The user's menu determines which of them we list. */
  readonly allReports = input(allReports);

  protected readonly reports = computed(() =>
    findOfferedReports(this.session.getData('mainMenu') ?? [], this.allReports()),
  );

  /** Whether forms are shown on this page instead of in a popup. */
  private readonly isFormOnPage = computed(() => !phoneLayout.matches && !this.rights.can('new-report'));
  /**
   * The report whose form is on the page. `undefined` if forms open in a popup, or if there are no reports. Starts with
   * the first report. When `plateNo` changes, we select the overall summary if it's available.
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

  /**
   * Whether a form on this page has returned a result yet. After the first one, a dropdown replaces the list of
   * reports, to leave more room for results.
   */
  protected readonly hasResult = signal(false);

  /** For mouse clicks and taps, browsers set `detail` to the number of clicks. It's 0 if the user pressed a key. */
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
