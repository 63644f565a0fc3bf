import { Component, inject, signal } from '@angular/core';
import { disabled, form } from '@angular/forms/signals';
import { ServerActions } from '@app/blocks/server-actions';
import { toNumberText } from '@app/blocks/form/numbers';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { RecordForm, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { Dialogs } from '@app/services/dialogs';
import { serverResource, listResource } from '@app/services/server-resource';
import { normalizeName } from '@app/services/normalize-name';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { cardStatuses } from '../../shared/cards/card-stages';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { createAccountingChoice, getIdOrName } from '../../shared/invoice/accounting-choice';
import { DealerProduct } from '../../shared/invoice/invoice-kinds';

/**
 * Links a provider's cards to a product in the accounting system, and sets what a dealer pays for them. The price
 * depends on the card's status and validity.
 */
export interface ProductMapping {
  id: number | string;
  dealername: string;
  serviceprovider: string;
  cardstatus: string;
  productid: string;
  productname: string;
  description: string;
  purchaserate: string;
  rate: string;
  validityperiod: string;
  createdby: string;
}

export type AccountProduct = Omit<DealerProduct, 'validityperiod'>;
type UploadedMapping = Omit<ProductMapping, 'id' | 'dealername' | 'createdby'>;
type MappingFormValue = Omit<ProductMapping, 'id' | 'productname' | 'createdby'>;

const successText = 'Zoho Book Product Details Saved Successfully';

const months = Array.from({ length: 11 }, (_, i) => `${i + 1} Month`);
const validityPeriods = ['1 Year', '2 Year', '3 Year', ...months];

@Component({
  selector: 'app-zoho-books-products',
  imports: [ListPage, recordParts],
  template: `
    @let entries = mappingForm.entries;
    <app-list-page heading="Account products" [table]="table">
      <app-record-form noun="mapping" [subject]="mappingForm.editedRecord()?.productname" [record]="mappingForm">
        <app-choice-field label="Dealer" [choices]="dealers" [formField]="entries.dealername" />
        <app-choice-field label="Service provider" [choices]="providers" [formField]="entries.serviceprovider" />
        <app-choice-field label="Card status" [choices]="cardStatuses" [formField]="entries.cardstatus" />
        <app-choice-field
          label="Product"
          [choices]="productChoice.ids"
          [textOf]="productChoice.textOf"
          [dependsOn]="entries.serviceprovider"
          [formField]="entries.productid"
          (valueChange)="prefillFromProduct($event)"
        />
        <app-input label="Purchase rate" inputmode="decimal" [formField]="entries.purchaserate" />
        <app-input label="Rate" inputmode="decimal" [formField]="entries.rate" />
        <app-input label="Description" [formField]="entries.description" />
        <app-choice-field label="Validity" [choices]="validityPeriods" [formField]="entries.validityperiod" />
      </app-record-form>
      <app-choice-field
        search
        class="tool"
        label="Dealer for the spreadsheet"
        placeholder="For dealer"
        [choices]="dealers"
        [formField]="sheetDealerField"
      />
    </app-list-page>
  `,
})
export class ZohoBooksProductsPage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly dealerLists = inject(DealerLists);
  private readonly createdby = inject(DealerSession).dealer.userId;

  protected readonly cardStatuses = cardStatuses;
  protected readonly validityPeriods = validityPeriods;
  protected readonly dealers = serverResource(() => this.dealerLists.loadEsimBuyers(), []);
  protected readonly providers = serverResource(() => this.dealerLists.loadSimProviders(), []);
  private readonly mappings = listResource<ProductMapping>(() => get('/esim/getZohoBooksProductsDetails'));

  protected readonly mappingForm: RecordForm<ProductMapping, MappingFormValue> = recordForm({
    defaults: () => ({
      serviceprovider: '',
      cardstatus: '',
      productid: '',
      dealername: '',
      purchaserate: '',
      description: '',
      rate: '',
      validityperiod: '',
    }),
    fromRecord: ({ productid, productname }) => ({ productid: getIdOrName(productid, productname) }),
    optionalFields: ['description'],
    allowMissingStoredValues: true,
    numberFields: ['purchaserate', 'rate'],
    rules: ({ productid, serviceprovider }) =>
      disabled(productid, { when: ({ valueOf }) => !valueOf(serviceprovider) }),
    disableUntilValid: () => this.productChoice.isUnavailable(),
    validate: ({ productid }, isValid) => {
      const isUnknown = !this.productChoice.findRecord(productid);
      return isValid && isUnknown ? 'Please choose a product from the list' : undefined;
    },
    request: ({ productid, ...entries }, editedMapping) => {
      const product = this.productChoice.findRecord(productid)!;
      const mapping = {
        id: String(editedMapping?.id ?? ''),
        dealername: entries.dealername,
        serviceprovider: entries.serviceprovider,
        cardstatus: entries.cardstatus,
        productname: product.itemname,
        productid: product.itemid,
        description: entries.description,
        purchaserate: entries.purchaserate,
        rate: entries.rate,
        validityperiod: entries.validityperiod,
      };
      return post('/esim/saveZohoBooksProducts', mapping, { createdby: this.createdby });
    },
    successResponse: successText,
    loader: false,
  });

  protected readonly productChoice = createAccountingChoice(
    listResource<AccountProduct>(() => {
      const serviceprovider = this.mappingForm.entries.serviceprovider().value();
      return serviceprovider ? get('/esim/getZohoBooksProducts', { serviceprovider }) : undefined;
    }),
    ['itemid', 'itemname'],
    () => {
      const mapping = this.mappingForm.editedRecord();
      if (!mapping) return undefined;
      const { productid, productname } = mapping;
      return { id: getIdOrName(productid, productname), name: productname };
    },
  );

  private readonly sheetDealer = signal('');
  protected readonly sheetDealerField = form(this.sheetDealer);
  private readonly upload = sheetUpload<UploadedMapping>(
    {
      columns: {
        serviceprovider: 'required',
        cardstatus: 'required',
        productid: 'required',
        productname: 'required',
        purchaserate: 'required',
        rate: 'required',
        description: 'optional',
        validityperiod: 'required',
      },
      chooseLabel: 'Choose spreadsheet',
      submitLabel: 'Save',
      formats: { cardstatus: cardStatuses, purchaserate: 'amount', rate: 'amount', validityperiod: validityPeriods },
      // `formats` corrects the spelling of known validity periods, but lets unknown ones through. Reject those here.
      findRecordError: ({ productname, validityperiod }) =>
        !validityPeriods.includes(validityperiod) &&
        `${productname} has the validity “${validityperiod}”. Please use a value such as “1 Year” or “6 Month”.`,
    },
    mappings => this.saveUploadedMappings(mappings),
  );

  protected readonly table: Table<ProductMapping> = {
    rows: this.mappings,
    key: 'id',
    emptyCells: { text: '--' },
    columns: [
      { field: 'dealername', title: 'Dealer Name' },
      { field: 'serviceprovider', title: 'Service Provider' },
      { field: 'cardstatus', title: 'Card Status' },
      { field: 'productid', title: 'Product ID' },
      { field: 'productname', title: 'Product Name', rowHeader: true },
      { field: 'description', title: 'Descripton' },
      { field: 'purchaserate', title: 'Purchase Rate', kind: 'amount' },
      { field: 'rate', title: 'Rate', kind: 'amount' },
      { field: 'validityperiod', title: 'Validity Period' },
      { field: 'createdby', title: 'Created By' },
      { button: 'Edit', refreshRowsFirst: true, onClick: mapping => this.mappingForm.edit(mapping) },
    ],
    actions: [{ upload: this.upload }],
    exports: [excelFile('Zoho Products')],
  };

  /** Prefills the rates and description with those of the selected product in the accounting system. */
  protected prefillFromProduct(productid = '') {
    const product = this.productChoice.findRecord(productid);
    if (!product) return;
    const { purchaserate, rate, description } = this.mappingForm.entries;
    purchaserate().value.set(toNumberText(product.purchaserate));
    rate().value.set(toNumberText(product.rate));
    description().value.set(product.description ?? '');
  }

  private async saveUploadedMappings(uploadedMappings: UploadedMapping[]) {
    const dealername = this.sheetDealer();
    // A typed text that isn't one of the choices leaves the previous dealer selected.
    if (!dealername || this.sheetDealerField().invalid()) {
      await this.dialogs.showAlert('Please Select the Dealer');
      return false;
    }
    // Without the list of providers, we would store their names as they're spelled in the spreadsheet.
    if (!this.providers.loaded() && !(await this.serverActions.ensureFresh(this.providers))) return false;
    const mappings = uploadedMappings.map(mapping => ({
      ...mapping,
      serviceprovider: this.correctProviderName(mapping.serviceprovider),
    }));
    const request = post('/esim/saveZohoBooksBulkProducts', mappings, { createdby: this.createdby, dealername });
    const isSaved = await this.serverActions.submit(request, { successResponse: successText });
    if (isSaved) {
      this.sheetDealer.set('');
      this.mappings.reload();
    }
    return isSaved;
  }

  /**
   * Prices are looked up by provider name, so this corrects the spelling to match our list of providers. Names that
   * aren't in the list stay as they are.
   */
  private correctProviderName(uploadedName: string) {
    const normalizedName = normalizeName(uploadedName);
    return this.providers.value().find(name => normalizeName(name) === normalizedName) ?? uploadedName;
  }
}
