import { Component, inject } from '@angular/core';
import { ServerActions, removalOptions } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverResource, listResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { createCardSellersLoader } from '../card-sellers';
import { loneComma } from '../../shared/lone-comma';

export interface BillingPlan {
  planid: string | number;
  provider: string;
  planname: string;
  planamount: string | number;
  createdby: string;
}

/** Manages the billing plans, which define what SIM providers charge for a card. */
@Component({
  selector: 'app-esim-billing-plan',
  imports: [ListPage, recordParts],
  template: `
    @let entries = planForm.entries;
    <app-list-page heading="SIM billing plans" [table]="table">
      <app-record-form noun="billing plan" [subject]="planForm.editedRecord()?.planname" [record]="planForm">
        <app-choice-field label="SIM provider" [choices]="providers" [formField]="entries.provider" />
        <app-input label="Plan name" [formField]="entries.planname" />
        <app-input label="Plan amount" inputmode="decimal" [formField]="entries.planamount" />
      </app-record-form>
    </app-list-page>
  `,
})
export class EsimBillingPlanPage {
  private readonly serverActions = inject(ServerActions);
  private readonly createdby = inject(DealerSession).dealer.userId;

  protected readonly providers = serverResource(createCardSellersLoader(), []);
  private readonly plans = listResource<BillingPlan>(() => get('/esim/getEsimBillingPlan'));

  protected readonly table: Table<BillingPlan> = {
    rows: this.plans,
    key: 'planid',
    emptyMessage: 'No billing plans',
    emptyCells: { text: '---', alsoEmpty: [0, loneComma] },
    columns: [
      { field: 'provider', title: 'Sim Provider' },
      { field: 'planname', title: 'Plan Name', rowHeader: true },
      { field: 'planamount', title: 'Plan Amount', kind: 'amount' },
      { field: 'createdby', title: 'Created by' },
      { button: 'Edit', refreshRowsFirst: true, onClick: plan => this.planForm.edit(plan) },
      {
        button: 'Delete',
        isDestructive: true,
        confirmation: { header: ' Delete', message: 'Are you sure you want to delete?' },
        onClick: plan => void this.deletePlan(plan),
      },
    ],
  };

  protected readonly planForm = recordForm({
    defaults: () => ({ provider: '', planname: '', planamount: '' }),
    allowMissingStoredValues: true,
    numberFields: ['planamount'],
    request: ({ planname, provider, planamount }, editedPlan?: BillingPlan) => {
      const planid = String(editedPlan?.planid ?? '');
      return post('/esim/saveEsimBillingPlan', { planid, planname, provider, planamount, createdby: this.createdby });
    },
    successResponse: 'Esim Billing Plan Saved Successfully',
  });

  private async deletePlan({ planid, provider, planname, planamount }: BillingPlan) {
    const request = post('/esim/DeleteEsimBillingPlan', [{ provider, planname, planamount }], { planid });
    const expected = { successResponse: 'Esim Billing Plan Deleted Successfully', ...removalOptions };
    const isDeleted = await this.serverActions.submit(request, expected);
    if (isDeleted && this.planForm.editedRecord()?.planid === planid) this.planForm.clear();
    this.plans.reload();
  }
}
