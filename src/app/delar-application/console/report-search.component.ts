import { Component, DestroyRef, inject, input, output, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions } from '@app/blocks/server-actions';
import { requireDateRange } from '@app/blocks/form/days';
import { FocusFirstEmpty } from '@app/blocks/form/focus-first-empty';
import { formParts } from '@app/blocks/form/form-parts';
import {
  ScreenReaderMessageComponent,
  rowCountMessage,
} from '@app/blocks/screen-reader-message/screen-reader-message.component';
import { toIsoDate, getMonthRange } from '@app/services/dates';
import { Dialogs } from '@app/services/dialogs';
import { Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { onNewDay } from '@app/services/today';

export interface Period {
  fromDate: string;
  toDate: string;
}

/** Date range form that loads a report. Starts with the current month. Pages can add their own controls to the form. */
@Component({
  selector: 'app-report-search',
  imports: [FocusFirstEmpty, formParts, ScreenReaderMessageComponent, IonButton],
  template: `
    <form appFocusFirstEmpty ignoreUnsaved [formRoot]="periodForm">
      <app-input label="From" type="date" [formField]="periodForm.fromDate" />
      <app-input label="To" type="date" [formField]="periodForm.toDate" />
      <ng-content />
      <ion-button type="submit">Show</ion-button>
    </form>
    <app-screen-reader-message [text]="screenReaderMessage()" />
    @if (shownPeriod(); as shown) {
      <p>Showing {{ shown.fromDate }} to {{ shown.toDate }}.</p>
    }
  `,
  styles: `
    form {
      display: flex;
      flex-wrap: wrap;
      align-items: start;
      gap: 8px;
      margin-bottom: 8px;
    }

    p {
      margin-bottom: 8px;
      color: var(--ink-soft);
    }

    app-input {
      flex: 1 1 152px;
      max-width: 200px;
    }

    ion-button {
      margin-top: 20px;
    }

    /* On narrow screens, the button can wrap onto its own line, where the margin that aligns it with the fields
       would just leave a gap. */
    @media (max-width: 767px) {
      ion-button {
        align-self: end;
        margin-top: 0;
      }
    }
  `,
})
export class ReportSearchComponent<T extends object> {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly destroyRef = inject(DestroyRef);
  private readonly server = inject(Server);

  readonly buildRequest = input.required<(period: Period) => Request>();
  readonly period = signal(getCurrentMonth());
  /** Emits the report once it has loaded, even if it is empty. Emits nothing if loading fails. */
  readonly reportLoaded = output<readonly T[]>();
  /**
   * Period of the report that's currently shown. An empty report doesn't change it, because the previous report stays
   * on the page.
   */
  protected readonly shownPeriod = signal<Period | undefined>(undefined);

  protected readonly screenReaderMessage = signal('');

  protected readonly periodForm = form(this.period, period => requireDateRange(period.fromDate, period.toDate), {
    submission: { action: () => this.load() },
  });

  constructor() {
    let defaultPeriod = this.period();
    onNewDay(() => {
      const hasUserEntries = this.period() !== defaultPeriod;
      if (hasUserEntries || this.shownPeriod()) return;
      defaultPeriod = getCurrentMonth();
      this.period.set(defaultPeriod);
    });
  }

  async load() {
    const requestedPeriod = this.period();
    this.screenReaderMessage.set('');
    const report = await this.serverActions.withLoader(this.server.loadList<T>(this.buildRequest()(requestedPeriod)));
    if (this.destroyRef.destroyed) return;
    if (!report) return this.dialogs.presentNoResponse();

    this.reportLoaded.emit(report);
    if (!report.length) return this.dialogs.presentToast('Nodata found!');
    this.shownPeriod.set(requestedPeriod);
    this.screenReaderMessage.set(rowCountMessage(report));
  }
}

function getCurrentMonth(): Period {
  const { from, to } = getMonthRange(new Date());
  return { fromDate: toIsoDate(from), toDate: toIsoDate(to) };
}
