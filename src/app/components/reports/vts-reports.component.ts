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
import { catalogue } from './catalogue';
import { findOfferedReports } from './offered-reports';
import { Report } from './report';
import { ReportsFormPage } from './reports-form.page';
import { VtsReportFormComponent } from './vts-report-form.component';

/**
 * The reports that the login allows. Desktops show the form of one beside them, unless they have full cards. Where room
 * is scarce, they become its first field.
 */
@Component({
  selector: 'app-vts-reports',
  imports: [FieldComponent, VtsReportFormComponent],
  template: `
    <ul [class.full]="!opened()">
      @for (report of reports(); track report.title) {
        <li>
          <button
            type="button"
            [attr.aria-current]="report === opened()"
            (click)="openForm(report, $event.detail === 0)"
          >
            {{ report.title }}
          </button>
        </li>
      } @empty {
        <li>No reports</li>
      }
    </ul>
    @if (opened(); as report) {
      <app-vts-report-form [report]="report" [plateNo]="plateNo()" (answered)="hasAnswered.set(true)">
        <app-field label="Report" [required]="true">
          <select #choice (change)="openForm(reports()[choice.selectedIndex])">
            @for (each of reports(); track each.title) {
              <option [selected]="each === report">{{ each.title }}</option>
            }
          </select>
        </app-field>
      </app-vts-report-form>
    }
  `,
  styleUrl: './vts-reports.component.css',
  host: { '[class.answered]': 'hasAnswered()' },
})
export class VtsReportsComponent {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly popups = inject(Popups);
  private readonly rights = inject(Rights);
  private readonly session = inject(Session);

  /** "null" for the whole fleet. */
  readonly plateNo = input('null');
  /** All that the application has. */
  readonly all = input(catalogue);

  protected readonly reports = computed(() => findOfferedReports(this.session.data('mainMenu') ?? [], this.all()));

  private readonly hasForm = computed(() => !phoneLayout.matches && !this.rights.can('new-report'));
  /** Another vehicle begins with its overall summary. */
  protected readonly opened = linkedSignal<{ plateNo: string; hasForm: boolean }, Report | undefined>({
    source: () => ({ plateNo: this.plateNo(), hasForm: this.hasForm() }),
    computation: ({ plateNo, hasForm }, before) => {
      if (!hasForm) return undefined;
      const [first] = this.reports();
      const isOther = !!before && before.source.plateNo !== plateNo;
      return (isOther && this.reports().find(({ title }) => title === 'Overall summary report')) || first;
    },
  });

  /** From the first result on, results need the list's room. */
  protected readonly hasAnswered = signal(false);

  /** Whoever chose with the keyboard goes on in the form. */
  protected openForm(report: Report, isByKey = false) {
    if (!this.hasForm()) return void this.popups.open(ReportsFormPage, { report, plateNo: this.plateNo() });
    this.opened.set(report);
    const focus = () => {
      const fields = [...this.element.querySelectorAll<HTMLElement>('form :is(input, select):enabled')];
      fields.find(field => field.checkVisibility())?.focus();
    };
    if (isByKey) afterNextRender(focus, { injector: this.injector });
  }
}
