import { Component, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { daysFromTo } from '@app/blocks/form/days';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { Dialogs } from '@app/services/dialogs';
import { dayText, monthOf } from '@app/services/dates';
import { DealerSession } from '@app/services/session/dealer-session';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Installation } from './installation';
import { SalesCardComponent } from './sales-card.component';

/** The devices that were installed at the dealer's customers in a range of days. */
@Component({
  selector: 'app-sales-report',
  imports: [formParts, IonButton, PageComponent, SalesCardComponent],
  template: `
    <app-page back="/dashboard" heading="Sales report">
      <form [formRoot]="period">
        <app-input label="From" type="date" [formField]="period.fromDate" />
        <app-input label="To" type="date" [formField]="period.toDate" />
        <ion-button type="submit" [disabled]="period().submitting()">Show</ion-button>
      </form>
      @if (report(); as report) {
        <app-sales-card [reportData]="report" />
      } @else {
        <p>Choose a range of days to see the devices that were installed in it.</p>
      }
    </app-page>
  `,
  styles: `
    form {
      display: flex;
      flex-wrap: wrap;
      align-items: start;
      gap: 8px;
      margin-bottom: 8px;
    }

    app-input {
      flex: 1 1 152px;
      max-width: 200px;
    }

    ion-button {
      margin-top: 20px;
    }

    p {
      color: var(--ink-soft);
    }
  `,
})
export class SalesReportPage {
  private readonly answers = inject(Answers);
  private readonly dialogs = inject(Dialogs);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly server = inject(Server);

  private readonly range = signal(currentMonth());

  protected readonly period = form(this.range, range => daysFromTo(range.fromDate, range.toDate), {
    submission: { action: () => this.load() },
  });

  protected readonly report = signal<Installation[] | undefined>(undefined);

  /** Without an answer, or with an empty one, the report before stays. */
  private async load() {
    const report = await this.answers.behindLoader(
      this.server.list<Installation>(
        post('/device/installationreport', { ...this.range(), suffix: this.dealer.companySuffix }),
      ),
    );
    if (report?.length) this.report.set(report);
    else if (report) await this.dialogs.presentToast('Nodata found!');
    else await this.dialogs.presentSilence();
  }
}

function currentMonth() {
  const { from, to } = monthOf(new Date());
  return { fromDate: dayText(from), toDate: dayText(to) };
}
