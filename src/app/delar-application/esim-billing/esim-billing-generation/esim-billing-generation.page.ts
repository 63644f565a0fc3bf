import { Component, inject } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { lookUp } from '@app/blocks/list-page/look-up';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { dayText } from '@app/services/dates';
import { latest } from '@app/services/latest';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { balanceIn } from '../../shared/amount-in';
import { cardSellers } from '../card-sellers';

/** What a provider charges for one card. */
export interface SimBill {
  provider: string;
  planname: string;
  accountno: string;
  simno: string;
  fromdate: string;
  todate: string;
  amount: string | number;
  createdby: string;
}

/** What a provider charges for the cards of an account. */
@Component({
  selector: 'app-esim-billing-generation',
  imports: [AnswerComponent, ListPage, SearchComponent],
  template: `
    <app-list-page heading="SIM bills" [of]="table">
      <ng-container ngProjectAs="[search]">
        <app-search [of]="bills" />
        @if (bills.known()) {
          <app-answer [of]="total" failure="The total could not be loaded.">
            <span>
              Total amount <b>{{ total.value() }}</b>
            </span>
          </app-answer>
        }
      </ng-container>
    </app-list-page>
  `,
})
export class EsimBillingGenerationPage {
  private readonly server = inject(Server);
  private readonly createdby = inject(DealerSession).dealer.userId;

  protected readonly bills = lookUp<SimBill, 'provider' | 'planname' | 'accountno' | 'fromdate' | 'todate'>({
    fields: {
      provider: { label: 'SIM provider', required: true, choices: cardSellers() },
      planname: {
        label: 'Plan',
        required: true,
        after: 'provider',
        choices: ({ provider }) => this.server.words(get('/esim/getProviderBillingPlan', { provider })),
      },
      accountno: {
        label: 'Account number',
        required: true,
        after: 'planname',
        choices: ({ provider }) => this.server.names(get('/esim/getProviderAccountNo', { provider }), 'accountno'),
      },
      fromdate: { label: 'From', kind: 'day', required: true, fresh: dayText },
      todate: { label: 'To', kind: 'day', required: true, fresh: dayText },
    },
    missing: ({ planname, accountno }) =>
      !(planname && accountno) && 'Bills need a provider with a billing plan and an account number.',
    request: entries => post('/esim/getEsimBillingGeneration', { ...entries, createdby: this.createdby }),
    former: 'go',
  });
  protected readonly total = latest(() => {
    const sent = this.bills.sent();
    return sent && this.server.ask(get('/esim/getTotalBillAmount', sent), balanceIn);
  }, '');

  protected readonly table: Table<SimBill> = {
    rows: this.bills,
    first: 'Choose a provider, a plan and an account, and press Search to see what its cards cost.',
    none: 'No bills',
    empty: { text: '--', also: [0] },
    columns: [
      { field: 'provider', title: 'Sim Provider' },
      { field: 'planname', title: 'Plan Name' },
      { field: 'accountno', title: 'Account No' },
      { field: 'simno', title: 'Sim No', names: true },
      { field: 'fromdate', title: 'From Date', kind: 'date' },
      { field: 'todate', title: 'To Date', kind: 'date' },
      { field: 'amount', title: 'Amount', kind: 'amount' },
      { field: 'createdby', title: 'Created by' },
    ],
  };
}
