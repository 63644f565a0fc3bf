import { Component, inject } from '@angular/core';
import { lineCollection } from '@app/blocks/collection/collect';
import { CollectionComponent } from '@app/blocks/collection/collection.component';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { choicesByKeyResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { showAsReceived } from '../../shared/show-as-received';

/**
 * The server expects these values in every new sale. Note that `updatedby` is the string "null", not the value `null`.
 */
const fixedAuditFields = { createdby: null, createddate: null, updatedby: 'null', updateddate: null };

/** Request body for saving a new sale. */
export type NewProviderSale = typeof fixedAuditFields & {
  companyid: string;
  branchid: string;
  invoiceno: string;
  saledistributor: string;
  saledate: string;
  totalquantity: string;
  salesdetail: readonly { serialno: string }[];
};

/** Form for selling boxes to a dealer. The devices inside use the provider's SIM cards. */
@Component({
  selector: 'app-add-sale',
  imports: [CollectionComponent, recordParts],
  template: `
    @let entries = saleForm.entries;
    <app-record-form popup noun="sale" [record]="saleForm">
      <app-choice-field label="Distributor" [choices]="dealers" [formField]="entries.saledistributor" />
      <app-input label="Sales date" type="date" [formField]="entries.saledate" />
      <app-input label="Sales quantity" inputmode="numeric" [formField]="entries.totalquantity" />
      <app-input label="Invoice number" [formField]="entries.invoiceno" />
      <app-collection [collection]="boxes" />
    </app-record-form>
  `,
})
export class AddSaleComponent {
  private readonly companyId = inject(DealerSession).dealer.companyId;

  protected readonly dealers = choicesByKeyResource(() => get('/sensorise/getDealer'), 'dealerid');

  protected readonly boxes = lineCollection<{ serialno: string }>({
    fields: { serialno: 'Serial Number' },
    missingMessage: 'Enter the Serial Number',
    duplicateMessage: 'Serial No Already Assigned',
    check: {
      request: ({ serialno }) =>
        get('/sensorise/getSensoriseSerialNoValidation', { companyid: this.companyId, serialno }),
      refusalMessages: showAsReceived('Invalid Serial No', 'Serial No Already Exists'),
    },
  });

  protected readonly saleForm = recordForm({
    defaults: () => ({ invoiceno: '', saledistributor: '', saledate: toIsoDate(), totalquantity: '' }),
    rules: sale => upToToday(sale.saledate),
    numberFields: ['totalquantity'],
    request: ({ invoiceno, saledistributor, saledate, totalquantity }) => {
      const sale: NewProviderSale = {
        companyid: this.companyId,
        branchid: this.companyId,
        invoiceno,
        saledistributor,
        saledate,
        totalquantity,
        ...fixedAuditFields,
        salesdetail: this.boxes.lines(),
      };
      return post('/sensorise/saveSensoriseSales', sale);
    },
    successResponse: { 'Sales Saved Successfully': 'Sales Details Added Succesfully' },
    refusalMessages: 'Please Contact Support Team',
  });
}
