import { Component, inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { upToToday } from '@app/blocks/form/days';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { get, post } from '@app/services/server/request';
import { createAccountsLoginPrompt } from '../../shared/invoice/accounts-login';
import { PendingButtonComponent } from '../../shared/invoice/pending-button.component';
import { createInvoiceCountResource } from '../../shared/invoice/pending-count';
import { BilledProductComponent } from '../billed-product.component';
import { createProviderInvoiceTable, invoiceSavedText } from '../provider-invoices';

const buildEmptyBill = () => ({ billno: '', billdate: toIsoDate(), actionname: '', productname: '', quantity: '' });

/**
 * Lets users approve bills from the provider Sensorise. An approved bill stays pending until its invoice has been
 * created in the accounting system.
 */
@Component({
  selector: 'app-sensorise-invoice-detail-new',
  imports: [BilledProductComponent, ListPage, PendingButtonComponent, recordParts],
  template: `
    <app-list-page heading="Provider bills" [table]="table">
      @let entries = billForm.entries;
      <app-record-form noun="bill" submitLabel="Approve" [record]="billForm">
        <app-input label="Bill number" [formField]="entries.billno" />
        <app-input label="Bill date" type="date" [formField]="entries.billdate" />
        <app-input label="Units" inputmode="numeric" [formField]="entries.quantity" />
        <app-billed-product [fields]="entries" />
      </app-record-form>
      <app-pending-button search pageName="Sensorise" [count]="pendingCount.value()" />
    </app-list-page>
  `,
})
export class SensoriseInvoiceDetailNewPage {
  private readonly serverActions = inject(ServerActions);
  private readonly askForLogin = createAccountsLoginPrompt();

  protected readonly table = createProviderInvoiceTable('New Sensorise Invoice Detail');
  protected readonly pendingCount = createInvoiceCountResource(() =>
    get('/sensorise/getSensoriseBillsCount', { status: 'Pending' }),
  );

  protected readonly billForm = recordForm({
    defaults: buildEmptyBill,
    rules: bill => upToToday(bill.billdate),
    numberFields: ['quantity'],
    disableUntilValid: true,
    save: bill => this.approveBill(bill),
  });

  private async approveBill(bill: ReturnType<typeof buildEmptyBill>) {
    const login = await this.askForLogin('The bill will be approved for the accounts.', 'Approve bill');
    if (!login) return false;
    const { billno, billdate, quantity, actionname, productname } = bill;
    const request = post(
      '/sensorise/saveSensoriseBillsApproved',
      { quantity, actionname, productname },
      { billno, billdate, ...login },
    );
    const isApproved = await this.serverActions.submit(request, {
      duplicatePaymentKey: billno,
      successResponse: invoiceSavedText,
      noResponseHint: 'Please check the pending bills to see whether this one was saved.',
    });
    this.pendingCount.reload();
    return isApproved;
  }
}
