import { Component, computed, inject, input } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { knownWords, whenUnsure } from '@app/blocks/answers';
import { FactsComponent } from '@app/blocks/facts/facts.component';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { dayText } from '@app/services/dates';
import { latest } from '@app/services/latest';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import {
  DealerInvoiceKind,
  dealerInvoices,
  InvoiceBalance,
  invoicesOf,
  paymentUnsure,
  totalsOf,
} from './dealer-invoices';

/** Records what a dealer has paid for an invoice. */
@Component({
  selector: 'app-received-details',
  imports: [AnswerComponent, FactsComponent, recordParts],
  template: `
    @let entries = payment.entries;
    <app-record-form popup noun="payment" [about]="balance.value()?.invoiceno" [record]="payment">
      <app-answer [of]="balance" failure="The balance could not be loaded."><app-facts [of]="totals()" /></app-answer>
      <app-input label="Received date" type="date" [formField]="entries.receiveddate" />
      <app-input label="Received amount" inputmode="decimal" [formField]="entries.receivedamount" />
      @if (invoices().supplies) {
        <app-input label="Supplied units" inputmode="numeric" [formField]="entries.suppliedunits" />
      }
    </app-record-form>
  `,
})
export class ReceivedDetailsComponent {
  private readonly createdby = inject(DealerSession).dealer.userId;
  private readonly server = inject(Server);

  readonly kind = input.required<DealerInvoiceKind>();
  /** The header id of the invoice. */
  readonly value = input.required<number>();

  protected readonly invoices = computed(() => invoicesOf(this.kind()));

  protected readonly balance = latest<InvoiceBalance | undefined>(
    () => this.server.record<InvoiceBalance>(get(this.invoices().balance, { headerid: this.value() })),
    undefined,
  );
  protected readonly totals = computed(() => totalsOf(this.balance.value(), this.invoices().shown));

  protected readonly payment = recordForm({
    fresh: () => ({ receiveddate: dayText(), receivedamount: '', suppliedunits: '' }),
    rules: payment => upToToday(payment.receiveddate),
    optional: ['suppliedunits'],
    numbers: ['receivedamount', 'suppliedunits'],
    request: ({ receiveddate, receivedamount, suppliedunits }) =>
      post(this.invoices().save, {
        createdby: this.createdby,
        headerid: String(this.value()),
        receiveddate: `${receiveddate} 00:00:00`,
        receivedamount,
        ...(this.invoices().supplies && { suppliedunits }),
      }),
    pays: () => this.value(),
    accepted: () => knownWords(this.invoices().saved, this.invoices().notSaved),
    refused: {
      ...Object.fromEntries(Object.values(dealerInvoices).map(({ notSaved }) => [notSaved, notSaved])),
      else: 'Your Amount is greater than invoice amount',
    },
    unsure: paymentUnsure,
    loader: false,
    // Somebody else may have booked a payment.
    afterRefusal: () => this.balance.reload(),
  });

  constructor() {
    // The old balance would say that the payment did not arrive.
    whenUnsure(this.balance);
  }
}
