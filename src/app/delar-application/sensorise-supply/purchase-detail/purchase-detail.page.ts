import { Component, inject } from '@angular/core';
import { pattern } from '@angular/forms/signals';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { upToToday } from '@app/blocks/form/days';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { listResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { AuditFields, createSupplyUpload } from '../../shared/supply/supply-sheet';
import { missingValueDashes } from '../empty-cells';

/** A SIM card bought from the provider, with its purchase order, its status and its latest service request (SR). */
export interface ProviderCard {
  orderno: string;
  orderdate: string;
  orderquantity: string;
  iccidno: string;
  sim1: string;
  sim2: string;
  commercialactivationdate: string;
  cardenddate: string;
  cardstate: string;
  cardstatus: string;
  lastsraction: string;
  lastsrproduct: string;
  lastsrdate: string;
}

/** A SIM card in a new purchase order. */
export interface BoughtCard extends AuditFields {
  iccidno1: string;
}

/** Formats a time as hours and minutes, deliberately without leading zeros, e.g. "9:5" for 09:05. */
const formatTime = (time: Date) => `${time.getHours()}:${time.getMinutes()}`;

/** Lists the SIM cards bought from the provider along with their status, and records new purchases. */
@Component({
  selector: 'app-purchase-detail',
  imports: [ListPage, recordParts, SheetRowsComponent],
  template: `
    <app-list-page heading="Provider purchases" [table]="table">
      @let entries = orderForm.entries;
      <app-record-form noun="purchase" [record]="orderForm">
        <app-input label="Order number" [formField]="entries.orderno" />
        <app-input label="Order date" type="date" [formField]="entries.orderdate" />
        <app-input label="Order time" hint="Hours and minutes, such as 14:30" [formField]="entries.ordertime" />
        <app-input label="Order quantity" inputmode="numeric" [formField]="entries.orderquantity" />
        <app-sheet-rows [upload]="sheet" />
      </app-record-form>
    </app-list-page>
  `,
})
export class PurchaseDetailPage {
  private readonly serverActions = inject(ServerActions);
  private readonly companyId = inject(DealerSession).dealer.companyId;

  protected readonly cards = listResource<ProviderCard>(() =>
    get('/sensorise/getSensorisePurchaseAll', { companyid: this.companyId }),
  );

  protected readonly sheet = createSupplyUpload<BoughtCard>({
    columns: { iccidno1: { column: 'iccidno', kind: 'required' } },
    template: { url: 'assets/sensorise/Purchase.xlsx', name: 'Purchase.xlsx' },
  });

  protected readonly orderForm = recordForm({
    defaults: () => ({ orderno: '', orderdate: toIsoDate(), ordertime: formatTime(new Date()), orderquantity: '' }),
    numberFields: ['orderquantity'],
    rules: order => {
      upToToday(order.orderdate);
      pattern(order.ordertime, /^([01]?\d|2[0-3]):[0-5]?\d$/, { message: 'Please enter a time such as 14:30' });
    },
    sheet: this.sheet,
    request: entries =>
      post('/sensorise/saveSensorisePurchase', this.sheet.records(), {
        companyid: this.companyId,
        branchid: this.companyId,
        ...entries,
      }),
    successResponse: 'Purchase Saved Successfully',
    loader: false,
  });

  protected readonly table: Table<ProviderCard> = {
    rows: this.cards,
    key: 'iccidno',
    emptyCells: missingValueDashes,
    columns: [
      { field: 'orderno', title: 'Purchase Order Number' },
      { field: 'orderdate', title: 'Purchase Order Date', kind: 'date' },
      { field: 'orderquantity', title: 'Purchase Order Quantity', kind: 'number' },
      { field: 'iccidno', title: 'Iccid Number', rowHeader: true },
      { field: 'sim1', title: 'Sim 1' },
      { field: 'sim2', title: 'Sim 2' },
      { field: 'commercialactivationdate', title: 'Commercial Activation Date', kind: 'date' },
      { field: 'cardenddate', title: 'Card End Date', kind: 'date' },
      { field: 'cardstate', title: 'Card State' },
      { field: 'cardstatus', title: 'Card Status' },
      { field: 'lastsraction', title: 'Last SR Action' },
      { field: 'lastsrproduct', title: 'Last SR Product' },
      { field: 'lastsrdate', title: 'Last SR Date', kind: 'date' },
    ],
    actions: [
      {
        label: 'Update SR status',
        icon: 'refresh-outline',
        confirmation: {
          header: 'Enter your Password',
          password: { placeholder: 'Enter the Password', isCorrect: password => this.isPasswordCorrect(password) },
        },
        run: () => this.updateStatus(),
      },
    ],
  };

  private isPasswordCorrect(password: string) {
    return this.serverActions.submit(get('/sensorise/passwordAuthentication', { password }), {
      successResponse: { 'correct password': noMessage },
      isIdempotent: true,
    });
  }

  /** Tells the server to fetch the latest card statuses from the provider. */
  private async updateStatus() {
    const request = get('/sensorise/updateSensoriseSRStatus', { companyid: this.companyId, branchid: this.companyId });
    const isUpdated = await this.serverActions.submit(request, {
      successResponse: { 'SR Status Updated Successfully': 'SR Status Saved Successfully' },
      skipRetryConfirmation: true,
    });
    if (isUpdated) this.cards.reload();
  }
}
