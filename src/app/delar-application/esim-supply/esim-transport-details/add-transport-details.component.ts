import { Component, inject, input } from '@angular/core';
import { knownResponses } from '@app/blocks/server-actions';
import { buildDocumentBody } from '@app/blocks/document-field/document-body';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { serverResource, choicesByKeyResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { showAsReceived } from '../../shared/show-as-received';

export interface Transport {
  id: number;
  dealer: string;
  invoiceno: string;
  transportno: string;
  transportdate: string;
  transportamount: string;
  createdby: string;
  uploaddocument: string | null;
}

const notSavedText = 'Transport Detail Not Saved Successfully';

/** Form for recording how the devices on an invoice were shipped to the dealer. */
@Component({
  selector: 'app-add-transport-details',
  imports: [recordParts],
  template: `
    @let entries = transportForm.entries;
    <app-record-form popup noun="transport" [subject]="transport()?.transportno" [record]="transportForm">
      <app-choice-field label="Dealer" [choices]="dealers" [formField]="entries.dealer" />
      <app-choice-field
        label="Invoice"
        [choices]="invoices"
        [dependsOn]="entries.dealer"
        [formField]="entries.invoiceno"
      />
      <app-input label="Transport number" [formField]="entries.transportno" />
      <app-input label="Transport date" type="date" [formField]="entries.transportdate" />
      <app-input label="Amount" inputmode="decimal" [formField]="entries.transportamount" />
      <app-document-field label="Document" [(value)]="transportForm.document" />
    </app-record-form>
  `,
})
export class AddTransportDetailsComponent {
  private readonly lists = inject(DealerLists);
  private readonly dealer = inject(DealerSession).dealer;

  readonly value = input<Transport>();
  protected readonly transport = this.value;

  protected readonly transportForm = recordForm({
    editedRecord: this.transport,
    defaults: () => ({ dealer: '', invoiceno: '', transportno: '', transportdate: toIsoDate(), transportamount: '' }),
    optionalFields: ['transportamount'],
    allowMissingStoredValues: true,
    numberFields: ['transportamount'],
    rules: transport => upToToday(transport.transportdate),
    request: (entries, editedTransport, document) => {
      const transport = {
        id: String(editedTransport?.id ?? ''),
        ...entries,
        transportdate: entries.transportdate ? `${entries.transportdate} 00:00:00` : '',
        createdby: this.dealer.userId,
      };
      return post('/esim/saveEsimTrasnsportDetails', buildDocumentBody({ TransportDocument: document }, transport));
    },
    // If the server sends any plain text other than these two, we can't tell whether the shipment was saved.
    successResponse: knownResponses({ success: 'Transport Detail Saved Successfully', refusal: notSavedText }),
    refusalMessages: { ...showAsReceived(notSavedText), else: 'Transport Detail already persiste' },
    loader: false,
  });

  protected readonly dealers = serverResource(() => this.lists.loadEsimBuyers(), []);
  protected readonly invoices = choicesByKeyResource(() => {
    const buyer = this.transportForm.entries.dealer().value();
    if (!buyer) return undefined;
    return get('/esim/getTransportDealerInvoice', { companyid: this.dealer.companyId, dealer: buyer });
  }, 'invoiceno');
}
