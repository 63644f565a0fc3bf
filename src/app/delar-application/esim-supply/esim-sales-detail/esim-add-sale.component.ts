import { Component, inject } from '@angular/core';
import { lineCollection } from '@app/blocks/collection/collect';
import { CollectionComponent } from '@app/blocks/collection/collection.component';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { serverResource, choicesByKeyResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';

/** The server expects these values in every new delivery. Note that `updatedby` is the string "null", not `null`. */
const fixedAuditFields = { createddate: null, updatedby: 'null', updateddate: null };

/** Form for recording a delivery of boxes to a dealer, on one of the dealer's sales invoices. */
@Component({
  selector: 'app-esim-add-sale',
  imports: [CollectionComponent, recordParts],
  template: `
    @let entries = deliveryForm.entries;
    <app-record-form popup noun="delivery" [record]="deliveryForm">
      <app-choice-field label="Distributor" [choices]="dealers" [formField]="entries.saledistributor" />
      <app-choice-field label="Invoice" [choices]="invoices" [formField]="entries.invoiceno" />
      <app-input label="Sales date" type="date" [formField]="entries.saledate" />
      <app-input label="Sales quantity" inputmode="numeric" [formField]="entries.totalquantity" />
      <app-choice-field label="Provider" [choices]="providers" [formField]="entries.provider" />
      <app-collection [collection]="boxes" />
    </app-record-form>
  `,
})
export class EsimAddSaleComponent {
  private readonly lists = inject(DealerLists);
  private readonly dealer = inject(DealerSession).dealer;

  protected readonly deliveryForm = recordForm({
    defaults: () => ({ invoiceno: '', provider: '', saledistributor: '', saledate: toIsoDate(), totalquantity: '' }),
    optionalFields: ['provider'],
    rules: delivery => upToToday(delivery.saledate),
    numberFields: ['totalquantity'],
    request: entries => {
      const { companyId, userId } = this.dealer;
      return post('/esim/saveEsimSales', {
        companyid: companyId,
        branchid: companyId,
        invoiceno: entries.invoiceno,
        provider: entries.provider || undefined,
        saledistributor: entries.saledistributor,
        saledate: entries.saledate,
        totalquantity: entries.totalquantity,
        createdby: userId,
        ...fixedAuditFields,
        salesdetail: this.boxes.lines(),
      });
    },
    successResponse: { 'Sales Saved Successfully': 'Sales Details Added Succesfully' },
  });

  protected readonly boxes = lineCollection<{ serialno: string }>({
    fields: { serialno: 'Box Number' },
    missingMessage: 'Enter the Box Number',
    duplicateMessage: 'Box No Already Assigned',
    check: {
      request: ({ serialno }) => get('/esim/getEsimSerialNoValidation', { companyid: this.dealer.companyId, serialno }),
      refusalMessages: { 'Invalid Serial No': 'Invalid Box No', 'Serial No Already Exists': 'Box No Already Exists' },
    },
  });

  protected readonly providers = serverResource(() => this.lists.loadSimProviders(), []);
  protected readonly dealers = serverResource(() => this.lists.loadEsimBuyers(), []);
  protected readonly invoices = choicesByKeyResource(() => {
    const buyer = this.deliveryForm.entries.saledistributor().value();
    if (!buyer) return undefined;
    return get('/esim/getSalesDealerInvoice', { companyid: this.dealer.companyId, dealer: buyer });
  }, 'invoiceno');
}
