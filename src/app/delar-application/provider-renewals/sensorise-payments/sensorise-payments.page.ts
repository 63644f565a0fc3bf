import { Component, inject } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
import { ServerActions, anySuccess, removalOptions } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { listResource, mapResource } from '@app/services/server-resource';
import { get, post, remove } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { createPaymentUpload, toRequestDate } from './payment-sheet';
import { missingValueDashes } from '../empty-cells';

/** A payment to the provider for one device. */
export interface DevicePayment {
  vltdsno: string;
  iccidno1: string;
  sim1: string;
  sim2: string;
  imei: string;
  dealerid: string;
  srno: string;
  utrno: string;
  invoiceno: string;
  requestdate: string;
  amount: string;
  action: string;
  product: string;
}

/**
 * Lists payments to the SIM provider. Users add them by uploading the spreadsheet that the provider sends for each
 * service request (SR).
 */
@Component({
  selector: 'app-sensorise-payments',
  imports: [ListPage, recordParts, SheetRowsComponent],
  template: `
    <app-list-page heading="Provider payments" [table]="table">
      <app-record-form heading="Payments for a service request" submitLabel="Upload" [record]="uploadForm">
        <app-input label="SR number" [formField]="uploadForm.entries.srno" />
        <app-sheet-rows [upload]="sheet" />
      </app-record-form>
    </app-list-page>
  `,
})
export class SensorisePaymentsPage {
  private readonly serverActions = inject(ServerActions);
  private readonly companyId = inject(DealerSession).dealer.companyId;

  protected readonly payments = mapResource(
    listResource<DevicePayment>(() => get('/sensorise/getSensoriseRSUPayment')),
    payments => payments.map(payment => ({ ...payment, requestdate: toRequestDate(payment.requestdate) })),
  );
  protected readonly sheet = createPaymentUpload();

  protected readonly uploadForm = recordForm({
    defaults: () => ({ srno: '' }),
    sheet: this.sheet,
    request: ({ srno }) =>
      post('/sensorise/saveSensoriseRSUPayment', this.sheet.records(), { srno, createdby: this.companyId }),
    duplicatePaymentKey: ({ srno }) => srno,
    successResponse: 'Record Saved Successfully',
  });

  protected readonly table: Table<DevicePayment> = {
    rows: this.payments,
    emptyMessage: 'No payments',
    emptyCells: missingValueDashes,
    columns: [
      { field: 'vltdsno', title: 'VLTD No' },
      { field: 'iccidno1', title: 'ICCID No', rowHeader: true },
      { field: 'sim1', title: 'SIM 1' },
      { field: 'sim2', title: 'SIM 2' },
      { field: 'imei', title: 'IMEI' },
      { field: 'dealerid', title: 'Dealer Name' },
      { field: 'srno', title: 'SR No' },
      { field: 'utrno', title: 'UTR No' },
      { field: 'invoiceno', title: 'Invoice No' },
      { field: 'requestdate', title: 'Request Date', kind: 'date' },
      { field: 'amount', title: 'Amount', kind: 'amount' },
      { field: 'action', title: 'Action' },
      { field: 'product', title: 'Product' },
    ],
    actions: [
      {
        label: 'Delete payments',
        icon: 'trash-outline',
        isDestructive: true,
        // Require an SR number. Without one, the server might delete payments for other service requests.
        when: () => !!this.uploadForm.entries.srno().value().trim(),
        confirmation: { header: 'Confirm', message: 'Are you sure you want to Delete?' },
        run: () => void this.deletePayments(),
      },
    ],
    exports: [{ ...excelFile('Sensorise Payments'), skipIfEmpty: true }],
  };

  /** Deletes all payments for the SR number entered in the form. */
  private async deletePayments() {
    const srno = this.uploadForm.entries.srno().value().trim();
    const isDeleted = await this.serverActions.submit(remove('/sensorise/deleteSensoriseRSUPayment', { srno }), {
      successResponse: anySuccess(),
      ...removalOptions,
    });
    if (isDeleted) this.uploadForm.clear();
    this.payments.reload();
  }
}
