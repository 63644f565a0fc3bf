import { Component, inject } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { toIsoDate } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { parseBalance } from '../../shared/amounts';
import { createCardSellersLoader } from '../card-sellers';

/** What a provider charges for a single SIM card in a given period. */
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

/** Shows what a provider charges for an account's SIM cards in a given period. */
@Component({
  selector: 'app-esim-billing-generation',
  imports: [ResourceStatusComponent, ListPage, SearchComponent],
  template: `
    <app-list-page heading="SIM bills" [table]="table">
      <ng-container ngProjectAs="[search]">
        <app-search [resource]="bills" />
        @if (bills.loaded()) {
          <app-resource-status [resource]="totalAmount" failureMessage="The total could not be loaded.">
            <span>
              Total amount <b>{{ totalAmount.value() }}</b>
            </span>
          </app-resource-status>
        }
      </ng-container>
    </app-list-page>
  `,
})
export class EsimBillingGenerationPage {
  private readonly server = inject(Server);
  private readonly createdby = inject(DealerSession).dealer.userId;

  protected readonly bills = searchResource<SimBill, 'provider' | 'planname' | 'accountno' | 'fromdate' | 'todate'>({
    fields: {
      provider: { label: 'SIM provider', required: true, choices: createCardSellersLoader() },
      planname: {
        label: 'Plan',
        required: true,
        dependsOn: 'provider',
        choices: ({ provider }) => this.server.loadChoices(get('/esim/getProviderBillingPlan', { provider })),
      },
      accountno: {
        label: 'Account number',
        required: true,
        // Ask for the account after the plan, even though its choices only depend on the provider.
        dependsOn: 'planname',
        choices: ({ provider }) =>
          this.server.loadChoicesByKey(get('/esim/getProviderAccountNo', { provider }), 'accountno'),
      },
      fromdate: { label: 'From', kind: 'day', required: true, defaultValue: toIsoDate },
      todate: { label: 'To', kind: 'day', required: true, defaultValue: toIsoDate },
    },
    // If the provider has no plans or accounts, those fields are hidden, so tell the user what's missing.
    validate: ({ planname, accountno }) =>
      planname && accountno ? undefined : 'Bills need a provider with a billing plan and an account number.',
    request: entries => post('/esim/getEsimBillingGeneration', { ...entries, createdby: this.createdby }),
    keepRowsUntil: 'searchStarts',
  });
  protected readonly totalAmount = serverResource(() => {
    const searchEntries = this.bills.sentEntries();
    return searchEntries && this.server.loadParsed(get('/esim/getTotalBillAmount', searchEntries), parseBalance);
  }, '');

  protected readonly table: Table<SimBill> = {
    rows: this.bills,
    prompt: 'Choose a provider, a plan and an account, and press Search to see the cost of the cards.',
    emptyMessage: 'No bills',
    emptyCells: { text: '--', alsoEmpty: [0] },
    columns: [
      { field: 'provider', title: 'Sim Provider' },
      { field: 'planname', title: 'Plan Name' },
      { field: 'accountno', title: 'Account No' },
      { field: 'simno', title: 'Sim No', rowHeader: true },
      { field: 'fromdate', title: 'From Date', kind: 'date' },
      { field: 'todate', title: 'To Date', kind: 'date' },
      { field: 'amount', title: 'Amount', kind: 'amount' },
      { field: 'createdby', title: 'Created by' },
    ],
  };
}
