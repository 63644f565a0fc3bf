import { Component, DestroyRef, inject, input, output, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { daysFromTo } from '@app/blocks/form/days';
import { FirstEmpty } from '@app/blocks/form/first-empty';
import { formParts } from '@app/blocks/form/form-parts';
import { HeardComponent, rowsListed } from '@app/blocks/heard/heard.component';
import { dayText, monthOf } from '@app/services/dates';
import { Dialogs } from '@app/services/dialogs';
import { Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { onNewDay } from '@app/services/today';

export interface Days {
  fromDate: string;
  toDate: string;
}

/** Asks for a report on a range of days, at first the current month. Other ways to choose them stand inside. */
@Component({
  selector: 'app-report-search',
  imports: [FirstEmpty, formParts, HeardComponent, IonButton],
  template: `
    <form appFirstEmpty onlyAsks [formRoot]="period">
      <app-input label="From" type="date" [formField]="period.fromDate" />
      <app-input label="To" type="date" [formField]="period.toDate" />
      <ng-content />
      <ion-button type="submit">Show</ion-button>
    </form>
    <app-heard [text]="heard()" />
    @if (found(); as days) {
      <p>Showing {{ days.fromDate }} to {{ days.toDate }}.</p>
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

    /* It may have a line of its own. */
    @media (max-width: 767px) {
      ion-button {
        align-self: end;
        margin-top: 0;
      }
    }
  `,
})
export class ReportSearchComponent<T extends object> {
  private readonly answers = inject(Answers);
  private readonly dialogs = inject(Dialogs);
  private readonly place = inject(DestroyRef);
  private readonly server = inject(Server);

  readonly request = input.required<(days: Days) => Request>();
  readonly days = signal(currentMonth());
  /** The report, which may be empty. Silence brings none. */
  readonly answered = output<readonly T[]>();
  /** The days of the list beneath, which stays where others bring an empty one. */
  protected readonly found = signal<Days | undefined>(undefined);

  protected readonly heard = signal('');

  protected readonly period = form(this.days, days => daysFromTo(days.fromDate, days.toDate), {
    submission: { action: () => this.load() },
  });

  constructor() {
    let proposed = this.days();
    onNewDay(() => {
      if (this.days() === proposed && !this.found()) this.days.set((proposed = currentMonth()));
    });
  }

  async load() {
    const days = this.days();
    this.heard.set('');
    const report = await this.answers.behindLoader(this.server.list<T>(this.request()(days)));
    if (this.place.destroyed) return;
    if (!report) return this.dialogs.presentSilence();
    this.answered.emit(report);
    if (!report.length) return this.dialogs.presentToast('Nodata found!');
    this.found.set(days);
    this.heard.set(rowsListed(report));
  }
}

function currentMonth(): Days {
  const { from, to } = monthOf(new Date());
  return { fromDate: dayText(from), toDate: dayText(to) };
}
