/*
 * Records a payment on the invoice whose id arrives in `value`. `balance` is the state that
 * everything else leans on: the totals are computed from it, the request takes the invoice number
 * from it, and saving is blocked until it has loaded. It is loaded again after a refusal or an
 * unclear response, and the totals then follow by themselves. The page that opens this popup has
 * to refresh its own list.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { knownResponses, followListUpdates } from '@app/blocks/server-actions';
import { formatAmount } from '@app/blocks/data-grid/column';
import { RecordDetailsComponent } from '@app/blocks/record-details/record-details.component';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { checkPaymentHint } from '../../shared/invoice-payments/dealer-invoices';
import { PurchaseBalance, buildBalanceRequest } from './purchase-invoices';
import { showAsReceived } from '../../shared/show-as-received';

/** Leaves a missing amount unformatted, so that the totals show a dash. */
const formatOptionalAmount = (amount?: string | number) => (amount ? formatAmount(amount) : amount);

/**
 * Compared with the server's response as well as shown to the user, so its wording has to stay the
 * same as the server's.
 */
const notSavedText = 'Purchase Invoice Detail Not Saved Successfully';

/** Form for recording a payment on a SIM provider's invoice. */
@Component({
  selector: 'app-pay-details',
  imports: [ResourceStatusComponent, RecordDetailsComponent, recordParts],
  template: `
    @let entries = paymentForm.entries;
    <app-record-form popup noun="payment" [subject]="balance.value()?.invoiceno" [record]="paymentForm">
      <app-resource-status [resource]="balance" failureMessage="The balance could not be loaded."
        ><app-record-details [record]="invoiceTotals()"
      /></app-resource-status>
      <app-input label="Paid date" type="date" [formField]="entries.paiddate" />
      <app-input label="Paid amount" inputmode="decimal" [formField]="entries.paidamount" />
      <app-input label="UTR number" [formField]="entries.utrno" />
    </app-record-form>
  `,
})
export class PayDetailsComponent {
  private readonly userId = inject(DealerSession).dealer.userId;
  private readonly server = inject(Server);

  readonly value = input.required<number>();
  private readonly invoiceId = this.value;

  /**
   * Asks for a record with an invoice number or an amount, whereas the list of payments insists on
   * the number. The number can therefore be missing here even after loading, and `request` allows
   * for that.
   */
  protected readonly balance = serverResource<PurchaseBalance | undefined>(
    () =>
      this.server.loadRecord<PurchaseBalance>(buildBalanceRequest(this.invoiceId()), {
        anyOf: ['invoiceno', 'invoiceamount'],
      }),
    undefined,
  );
  /**
   * The keys are the labels shown to the user. Until the balance has loaded, `invoice` is
   * undefined and so is each value, but the labels are already there.
   */
  protected readonly invoiceTotals = computed(() => {
    const invoice = this.balance.value();
    return {
      'Service provider': invoice?.serviceprovider,
      'Invoice number': invoice?.invoiceno,
      'Invoice amount': formatOptionalAmount(invoice?.invoiceamount),
      'Paid so far': formatOptionalAmount(invoice?.totalamountpaid),
      Balance: formatOptionalAmount(invoice?.balanceamount),
    };
  });

  protected readonly paymentForm = recordForm({
    // A function, so the paid date is the current day at the time of the call. The amount and the
    // UTR number start empty.
    defaults: () => ({ paiddate: toIsoDate(), paidamount: '', utrno: '' }),
    rules: payment => upToToday(payment.paiddate),
    numberFields: ['paidamount'],
    // Without this check, a payment sent too early would carry an empty invoice number, because
    // `request` replaces a missing one with an empty string.
    validate: () => (this.balance.loaded() ? undefined : 'The invoice has not been loaded yet.'),
    // `paiddate` is taken out of the entries because the spread comes last: left in, the plain
    // date would overwrite the one with midnight added. `paidamount` and `utrno` go through the
    // spread unchanged. Both the id and the invoice number are sent as strings.
    request: ({ paiddate, ...entries }) =>
      post('/esim/saveEsimPurchaseInvoiceDetails', {
        createdby: this.userId,
        headerid: String(this.invoiceId()),
        invoiceno: String(this.balance.value()?.invoiceno ?? ''),
        paiddate: `${paiddate} 00:00:00`,
        ...entries,
      }),
    // The key is the invoice's id alone, so two payments on one invoice share it even if their
    // amounts, dates or UTR numbers differ.
    duplicatePaymentKey: () => this.invoiceId(),
    // If the server sends any plain text other than these two, we can't tell whether the payment was saved.
    successResponse: knownResponses({ success: 'Purchase Invoice Detail Saved Successfully', refusal: notSavedText }),
    refusalMessages: { ...showAsReceived(notSavedText), else: 'Your Paid Amount is greater than invoice amount' },
    noResponseHint: checkPaymentHint,
    loader: false,
    // Another user may have recorded a payment in the meantime, so show the current balance.
    afterRefusal: () => this.balance.reload(),
  });

  /**
   * Field initialisers run before the constructor body, so `balance` already exists when it is
   * passed on here.
   */
  constructor() {
    // If we get no clear response to a payment, reload the balance. The old one would suggest that the payment wasn't
    // saved.
    followListUpdates(this.balance);
  }
}
