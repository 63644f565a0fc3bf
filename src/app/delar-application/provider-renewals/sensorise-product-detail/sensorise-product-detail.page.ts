import { Component, inject } from '@angular/core';
import { dashes } from '@app/blocks/data-grid/column';
import { toNumberText } from '@app/blocks/form/numbers';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { listResource, mapResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { ProviderProduct } from '../provider-products';

/** A product from the accounting system. Choosing one in the form fills in its price. */
export interface AccountingItem {
  itemname: string;
  purchaserate: string | number;
}

/** Shows the provider's price list, with a form to add and edit products. */
@Component({
  selector: 'app-sensorise-product-detail',
  imports: [ListPage, recordParts],
  template: `
    <app-list-page heading="Provider products" [table]="table">
      @let entries = productForm.entries;
      <app-record-form noun="product" [subject]="productForm.editedRecord()?.productname" [record]="productForm">
        <app-input label="Action" [formField]="entries.actionname" />
        <app-input label="Product name" [formField]="entries.productname" />
        <app-choice-field
          label="Product in the accounts"
          [choices]="itemNames"
          [formField]="entries.zohoproductname"
          (valueChange)="fillInPrice($event)"
        />
        <app-input label="Price" inputmode="decimal" [formField]="entries.price" />
        <app-input label="Late fee" inputmode="decimal" [formField]="entries.latefees" />
      </app-record-form>
    </app-list-page>
  `,
})
export class SensoriseProductDetailPage {
  private readonly userId = inject(DealerSession).dealer.userId;

  private readonly accountingItems = listResource<AccountingItem>(() => get('/sensorise/getSensoriseProducts'));
  protected readonly itemNames = mapResource(this.accountingItems, items => items.map(({ itemname }) => itemname));
  protected readonly products = listResource<ProviderProduct>(() => get('/sensorise/getSensoriseProductDetail'));

  protected readonly productForm = recordForm({
    defaults: () => ({ actionname: '', productname: '', zohoproductname: '', price: '', latefees: '' }),
    optionalFields: ['zohoproductname'],
    allowMissingStoredValues: true,
    numberFields: ['price', 'latefees'],
    request: (entries, editedProduct?: ProviderProduct) => {
      // The Zoho product only fills in the price, so its name isn't sent.
      const { zohoproductname: _notSent, ...product } = entries;
      const id = String(editedProduct?.id ?? '');
      return post('/sensorise/saveSensoriseProductDetails', { id, ...product, createdby: this.userId });
    },
    successResponse: 'Sensorise Product Saved Successfully',
    loader: false,
  });

  protected readonly table: Table<ProviderProduct> = {
    rows: this.products,
    key: 'id',
    emptyMessage: 'No products',
    emptyCells: dashes,
    columns: [
      { field: 'actionname', title: 'Action' },
      { field: 'productname', title: 'Product Name', rowHeader: true },
      { field: 'price', title: 'Product Price', kind: 'amount' },
      { field: 'latefees', title: 'Late Fees', kind: 'amount' },
      { field: 'createddate', title: 'Create Date', kind: 'date' },
      { field: 'createdby', title: 'Created by' },
      { button: 'Edit', refreshRowsFirst: true, onClick: product => this.productForm.edit(product) },
    ],
  };

  /** Sets the price to the product's purchase price in the accounting system. The user can still change it. */
  protected fillInPrice(itemName = '') {
    const item = this.accountingItems.value().find(({ itemname }) => itemname === itemName);
    if (item) this.productForm.entries.price().value.set(toNumberText(item.purchaserate));
  }
}
