import { Component, inject, signal } from '@angular/core';
import { map } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { formatAmount } from '@app/blocks/data-grid/column';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Popups } from '@app/blocks/popup/popups';
import { serverResource, listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { parseBalance } from '../../shared/amounts';
import { AddPopupComponent, AdvancePayment, paymentChangedText } from './add-popup.component';
import { Purpose, purposes } from './purposes';

/** The purpose that's selected when the page opens, and again after the user has edited a payment. */
const defaultPurpose = 'New cards';

/** Lists the advance payments to the provider and shows the remaining balance. */
@Component({
  selector: 'app-sensorice-advance-payment',
  imports: [ResourceStatusComponent, ListPage, ModeSwitchComponent],
  template: `
    <app-list-page heading="Advance payments" [table]="table" [(current)]="current">
      <ng-container ngProjectAs="[search]">
        <app-mode-switch
          tabs
          label="Purpose"
          [modes]="purposeNames"
          [mode]="purpose()"
          (modeChange)="selectPurpose($event)"
        />
        @if (balance.value(); as balance) {
          <span>Balance {{ balance }}</span>
        }
        @if (balance.failed()) {
          <app-resource-status failureMessage="The balance could not be loaded." [resource]="balance" />
        }
      </ng-container>
    </app-list-page>
  `,
})
export class SensoriceAdvancePaymentPage {
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);

  protected readonly purposeNames = Object.keys(purposes) as Purpose[];
  protected readonly purpose = signal<Purpose>(defaultPurpose);
  protected readonly current = signal<AdvancePayment | undefined>(undefined);

  protected readonly balance = serverResource(
    () =>
      this.server
        .loadParsed(this.buildRequest('/sensorise/getSensoriseAdvanceBalanceAmount'), parseBalance)
        .pipe(map(balance => balance && formatAmount(balance))),
    '',
  );
  protected readonly payments = listResource<AdvancePayment>(() =>
    this.buildRequest('/sensorise/getSensoriseAdvancePaymentDetailsByPurpose'),
  );

  protected readonly table: Table<AdvancePayment> = {
    rows: this.payments,
    key: 'id',
    emptyMessage: 'No payments',
    emptyCells: { text: '0' },
    columns: [
      { field: 'utrdate', title: 'Date', kind: 'day' },
      { field: 'utrno', title: 'UTR Number', rowHeader: true },
      { field: 'totalamount', title: 'Amt Recharged', kind: 'amount' },
      { field: 'amountused', title: 'Used Amount', kind: 'amount' },
      { field: 'balanceamount', title: 'Balance Amount', kind: 'amount' },
      { field: 'utrremarks', title: 'UTR Remarks' },
    ],
    actions: [
      { label: 'Add', icon: 'add-outline', primary: true, run: () => void this.addPayment() },
      {
        label: 'Edit',
        icon: 'create-outline',
        refreshRowsFirst: true,
        onRow: payment => void this.editPayment(payment),
        noRowMessage: 'Please select a row to Edit',
      },
    ],
    exports: [{ ...excelFile('Sensorise Advance Payment'), skipIfEmpty: true }],
  };

  private buildRequest(path: string) {
    return get(path, { purpose: purposes[this.purpose()] });
  }

  protected selectPurpose(purpose: Purpose) {
    this.current.set(undefined);
    this.purpose.set(purpose);
  }

  private async addPayment() {
    await this.popups.open(AddPopupComponent, { param: purposes[this.purpose()] });
    this.deselectAndReload();
  }

  private async editPayment(payment: AdvancePayment) {
    const successText = await this.popups.open(AddPopupComponent, {
      param: purposes[this.purpose()],
      value2: payment,
    });
    if (successText === paymentChangedText) this.purpose.set(defaultPurpose);
    this.deselectAndReload();
  }

  /**
   * Called whenever the popup closes, even without a confirmed save, because the server may have saved the payment
   * without responding.
   */
  private deselectAndReload() {
    this.current.set(undefined);
    this.balance.reload();
    this.payments.reload();
  }
}
