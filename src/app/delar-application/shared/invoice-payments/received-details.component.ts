import { Component, computed, inject, input } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { knownResponses, followListUpdates } from '@app/blocks/server-actions';
import { RecordDetailsComponent } from '@app/blocks/record-details/record-details.component';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import {
  DealerInvoiceKind,
  invoiceKindOptions,
  InvoiceBalance,
  getInvoiceKindOptions,
  checkPaymentHint,
  buildInvoiceSummary,
} from './dealer-invoices';
import { showAsReceived } from '../show-as-received';

const paymentRefusalTexts = Object.values(invoiceKindOptions).map(options => options.paymentRefusalText);

/** Popup for recording a dealer's payment towards an invoice. */
@Component({
  selector: 'app-received-details',
  imports: [ResourceStatusComponent, RecordDetailsComponent, recordParts],
  template: `
    @let entries = paymentForm.entries;
    <app-record-form popup noun="payment" [subject]="balance.value()?.invoiceno" [record]="paymentForm">
      <app-resource-status [resource]="balance" failureMessage="The balance could not be loaded."
        ><app-record-details [record]="summary()"
      /></app-resource-status>
      <app-input label="Received date" type="date" [formField]="entries.receiveddate" />
      <app-input label="Received amount" inputmode="decimal" [formField]="entries.receivedamount" />
      @if (kindOptions().hasSuppliedUnits) {
        <app-input label="Supplied units" inputmode="numeric" [formField]="entries.suppliedunits" />
      }
    </app-record-form>
  `,
})
export class ReceivedDetailsComponent {
  private readonly createdby = inject(DealerSession).dealer.userId;
  private readonly server = inject(Server);

  readonly kind = input.required<DealerInvoiceKind>();
  readonly value = input.required<number>();
  private readonly invoiceId = this.value;

  protected readonly kindOptions = computed(() => getInvoiceKindOptions(this.kind()));

  protected readonly balance = serverResource<InvoiceBalance | undefined>(
    () => this.server.loadRecord<InvoiceBalance>(get(this.kindOptions().balancePath, { headerid: this.invoiceId() })),
    undefined,
  );
  protected readonly summary = computed(() =>
    buildInvoiceSummary(this.balance.value(), this.kindOptions().extraTotals),
  );

  protected readonly paymentForm = recordForm({
    defaults: () => ({ receiveddate: toIsoDate(), receivedamount: '', suppliedunits: '' }),
    rules: ({ receiveddate }) => upToToday(receiveddate),
    optionalFields: ['suppliedunits'],
    numberFields: ['receivedamount', 'suppliedunits'],
    request: ({ receiveddate, receivedamount, suppliedunits }) =>
      post(this.kindOptions().savePaymentPath, {
        createdby: this.createdby,
        headerid: String(this.invoiceId()),
        receiveddate: `${receiveddate} 00:00:00`,
        receivedamount,
        ...(this.kindOptions().hasSuppliedUnits && { suppliedunits }),
      }),
    // If we don't know whether a payment was saved, ask for confirmation before sending another one for the same
    // invoice.
    duplicatePaymentKey: () => this.invoiceId(),
    successResponse: () => {
      const { paymentSuccessText, paymentRefusalText } = this.kindOptions();
      // Pass the refusal text too, so that any other plain text counts as unclear: the payment may have been saved.
      return knownResponses({ success: paymentSuccessText, refusal: paymentRefusalText });
    },
    refusalMessages: {
      ...showAsReceived(...paymentRefusalTexts),
      else: 'Your Amount is greater than invoice amount',
    },
    noResponseHint: checkPaymentHint,
    loader: false,
    // The payment may have been refused because another user recorded one first, and this one now exceeds the balance.
    afterRefusal: () => this.balance.reload(),
  });

  constructor() {
    // Reload the balance if a response gets lost. Otherwise, the stale balance would suggest that the payment wasn't
    // saved.
    followListUpdates(this.balance);
  }
}
