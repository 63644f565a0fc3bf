import { Component, inject, input } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

/** An advance payment to the provider by bank transfer. `utrno` is the bank's reference number for it. */
export interface AdvancePayment {
  id: number;
  utrdate: string | null;
  utrno: string;
  totalamount: string;
  amountused: string;
  balanceamount: string;
  utrremarks: string;
  utrpurpose?: string | null;
}

/** The server's success text after a payment was edited. The popup returns it to the page. */
export const paymentChangedText = 'Updated Successfully';

/** Adds or edits an advance payment to the provider. */
@Component({
  selector: 'app-add-popup',
  imports: [recordParts],
  template: `
    @let entries = paymentForm.entries;
    <app-record-form popup noun="payment" [record]="paymentForm">
      <app-input label="Date" type="date" [formField]="entries.utrdate" />
      <app-input label="UTR number" [formField]="entries.utrno" />
      <app-input label="Amount" inputmode="decimal" [formField]="entries.totalamount" />
      <app-input label="Remarks" [lines]="2" [formField]="entries.utrremarks" />
    </app-record-form>
  `,
})
export class AddPopupComponent {
  private readonly userId = inject(DealerSession).dealer.userId;

  /**
   * The purpose that's selected on the page. We use it for new payments, and for existing ones that came from the
   * server without a purpose.
   */
  readonly param = input('');
  private readonly listedPurpose = this.param;
  readonly value2 = input<AdvancePayment>();
  private readonly paymentToEdit = this.value2;

  protected readonly paymentForm = recordForm({
    defaults: () => ({ utrdate: toIsoDate(), utrno: '', totalamount: '', utrremarks: '' }),
    editedRecord: this.paymentToEdit,
    numberFields: ['totalamount'],
    allowMissingStoredValues: true,
    disableUntilValid: true,
    request: ({ utrdate, utrno, totalamount, utrremarks }, editedPayment?: AdvancePayment) =>
      post('/sensorise/saveSensoriseAdvancePaymentDetails', {
        utrdate,
        utrno,
        id: String(editedPayment?.id ?? ''),
        totalamount,
        utrpurpose: editedPayment?.utrpurpose || this.listedPurpose(),
        utrremarks,
        createdby: this.userId,
      }),
    duplicatePaymentKey: ({ utrno }) => utrno,
    successResponse: (_, editedPayment) => (editedPayment ? paymentChangedText : 'Saved Successfully'),
  });
}
