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
import { createAccountChoice, toAccountReference } from '../../shared/invoice/account-choice';

/** Assigns a dealer to a customer in the accounting system. */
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

type Entries = Pick<CustomerMapping, 'dealername' | 'customerid'>;

@Component({
  selector: 'app-zoho-books-customers',
  imports: [ListPage, recordParts],
  template: `
    @let entries = mapping.entries;
    <app-list-page heading="Account customers" [table]="table">
      <app-record-form noun="mapping" [subject]="mapping.editedRecord()?.dealername" [record]="mapping">
        <app-choice-field label="Dealer" [choices]="dealers" [formField]="entries.dealername" />
        <app-choice-field
          label="Customer"
          [choices]="customers.ids"
          [textOf]="customers.textOf"
          [formField]="entries.customerid"
        />
      </app-record-form>
    </app-list-page>
  `,
})
export class ZohoBooksCustomersPage {
  private readonly lists = inject(DealerLists);
  private readonly createdby = inject(DealerSession).dealer.userId;

  protected readonly dealers = serverResource(() => this.lists.loadEsimBuyers(), []);
  protected readonly customers = createAccountChoice(
    listResource<AccountCustomer>(() => get('/esim/getZohoBooksCustomers')),
    ['customerId', 'customername'],
    () => {
      const edited = this.mapping.editedRecord();
      return edited && toAccountReference(edited.customerid, edited.customername);
    },
  );
  private readonly mappings = listResource<CustomerMapping>(() => get('/esim/getZohoBooksCustomerDetails'));

  protected readonly mapping: RecordForm<CustomerMapping, Entries> = recordForm({
    defaults: () => ({ dealername: '', customerid: '' }),
    fromRecord: ({ customerid, customername }) => ({ customerid: toAccountReference(customerid, customername).id }),
    disableUntilValid: this.customers.isWaiting,
    validate: ({ customerid }, isValid) =>
      isValid && !this.customers.find(customerid) && 'Please choose a customer from the list',
    request: ({ dealername, customerid }, edited) => {
      const { customername, customerId } = this.customers.find(customerid)!;
      const id = String(edited?.id ?? '');
      const mapping = { id, dealername, customername, customerid: customerId };
      return post('/esim/saveZohoBooksCustomers', mapping, { createdby: this.createdby });
    },
    successResponse: 'Zoho Book Customer Details Saved Successfully',
    loader: false,
  });

  protected readonly table: Table<CustomerMapping> = {
    rows: this.mappings,
    key: 'id',
    emptyCells: { text: '--', alsoEmpty: [','] },
    columns: [
      { field: 'dealername', title: 'Dealer Name' },
      { field: 'customerid', title: 'Customer ID' },
      { field: 'customername', title: 'Customer Name' },
      { field: 'createdby', title: 'Created By' },
      { button: 'Edit', edits: true, onClick: mapping => this.mapping.edit(mapping) },
    ],
    exports: [excelFile('Zoho Customers')],
  };
}
