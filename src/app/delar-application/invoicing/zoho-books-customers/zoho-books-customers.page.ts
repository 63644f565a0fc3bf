import { Component, inject } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { RecordForm, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverResource, listResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { createAccountingChoice, getIdOrName } from '../../shared/invoice/accounting-choice';
import { loneComma } from '../../shared/lone-comma';

/** Links a dealer to a customer in the accounting system. */
export interface CustomerMapping {
  id: number | string;
  dealername: string;
  customerid: string;
  customername: string;
  createdby: string;
}

export interface AccountCustomer {
  customerId: string;
  customername: string;
}

type MappingFormValue = Pick<CustomerMapping, 'dealername' | 'customerid'>;

@Component({
  selector: 'app-zoho-books-customers',
  imports: [ListPage, recordParts],
  template: `
    @let entries = mappingForm.entries;
    <app-list-page heading="Account customers" [table]="table">
      <app-record-form noun="mapping" [subject]="mappingForm.editedRecord()?.dealername" [record]="mappingForm">
        <app-choice-field label="Dealer" [choices]="dealers" [formField]="entries.dealername" />
        <app-choice-field
          label="Customer"
          [choices]="customerChoice.ids"
          [textOf]="customerChoice.textOf"
          [formField]="entries.customerid"
        />
      </app-record-form>
    </app-list-page>
  `,
})
export class ZohoBooksCustomersPage {
  private readonly dealerLists = inject(DealerLists);
  private readonly createdby = inject(DealerSession).dealer.userId;

  protected readonly dealers = serverResource(() => this.dealerLists.loadEsimBuyers(), []);
  protected readonly customerChoice = createAccountingChoice(
    listResource<AccountCustomer>(() => get('/esim/getZohoBooksCustomers')),
    ['customerId', 'customername'],
    () => {
      const mapping = this.mappingForm.editedRecord();
      if (!mapping) return undefined;
      const { customerid, customername } = mapping;
      return { id: getIdOrName(customerid, customername), name: customername };
    },
  );
  private readonly mappings = listResource<CustomerMapping>(() => get('/esim/getZohoBooksCustomerDetails'));

  protected readonly mappingForm: RecordForm<CustomerMapping, MappingFormValue> = recordForm({
    defaults: () => ({ dealername: '', customerid: '' }),
    fromRecord: ({ customerid, customername }) => ({ customerid: getIdOrName(customerid, customername) }),
    disableUntilValid: this.customerChoice.isUnavailable,
    validate: ({ customerid }, isValid) => {
      const isUnknown = !this.customerChoice.findRecord(customerid);
      return isValid && isUnknown ? 'Please choose a customer from the list' : undefined;
    },
    request: ({ dealername, customerid }, editedMapping) => {
      const customer = this.customerChoice.findRecord(customerid)!;
      const mapping = {
        id: String(editedMapping?.id ?? ''),
        dealername,
        customername: customer.customername,
        customerid: customer.customerId,
      };
      return post('/esim/saveZohoBooksCustomers', mapping, { createdby: this.createdby });
    },
    successResponse: 'Zoho Book Customer Details Saved Successfully',
    loader: false,
  });

  protected readonly table: Table<CustomerMapping> = {
    rows: this.mappings,
    key: 'id',
    emptyCells: { text: '--', alsoEmpty: [loneComma] },
    columns: [
      { field: 'dealername', title: 'Dealer Name' },
      { field: 'customerid', title: 'Customer ID' },
      { field: 'customername', title: 'Customer Name' },
      { field: 'createdby', title: 'Created By' },
      { button: 'Edit', refreshRowsFirst: true, onClick: mapping => this.mappingForm.edit(mapping) },
    ],
    exports: [excelFile('Zoho Customers')],
  };
}
