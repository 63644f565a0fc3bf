import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { map, of } from 'rxjs';
import { Column } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { guardUnsavedChanges } from '@app/blocks/unsaved-page-changes';
import { Questions } from '@app/blocks/questions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverResource, listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { createProductChoice } from './account-choice';
import { InvoiceDraft } from './invoice-draft';
import { isPricedLineList, DealerProduct, InvoiceLine } from './invoice-kinds';

export const invoiceSaved = 'Invoice Details Saved Successfully';

/**
 * Shows the priced lines of an invoice, lets the user change them if the kind of invoice allows it, and saves them with
 * the login for the accounting system. Closes with `invoiceSaved`, or with `undefined` if the user cancels.
 */
@Component({
  selector: 'app-generate-invoice',
  imports: [DataGridComponent, IonButton, recordParts],
  template: `
    @let login = approval.entries;
    <app-record-form popup heading="Invoice Details" size="large" submitLabel="Submit" [record]="approval">
      <div class="head">
        <p>
          Dealer: <b>{{ draft().dealerid }}</b>
        </p>
        <p>
          Invoice date: <b>{{ draft().invoicedate }}</b>
        </p>
      </div>
      @if (edited(); as line) {
        <div #panel class="panel" tabindex="-1">
          <p>
            IMEI No: <b>{{ line.imei }}</b>
          </p>
          <app-choice-field
            required
            label="Product Name"
            [choices]="products.ids"
            [textOf]="products.textOf"
            [(value)]="product"
          />
          <ion-button [disabled]="!products.find(product())" (click)="changeProduct(line)">Save</ion-button>
          <ion-button fill="outline" (click)="edited.set(undefined)">Clear</ion-button>
        </div>
      }
      <!-- The login has the focus at first. Reset it on a click on the lines, so that it shows no errors yet. -->
      <app-data-grid
        [rows]="lines()"
        [columns]="columns()"
        [emptyCells]="draft().empty"
        [loading]="received.loading()"
        [emptyMessage]="received.failed() ? 'The lines could not be loaded' : 'No lines'"
        (click)="login().reset()"
      />
      <div class="login">
        <app-input
          label="User ID"
          autocapitalize="none"
          placeholder="Enter the User Id"
          autocomplete="off"
          [formField]="login.userid"
        />
        <app-input
          label="Password"
          type="password"
          placeholder="Enter the Password"
          autocomplete="off"
          [formField]="login.password"
        />
      </div>
    </app-record-form>
  `,
  styleUrl: './generate-invoice.component.css',
})
export class GenerateInvoiceComponent {
  private readonly questions = inject(Questions);
  private readonly server = inject(Server);

  readonly draft = input.required<InvoiceDraft>();

  /** Lines that failed to load must not count as an empty list: saving it would empty the invoice. */
  protected readonly received = serverResource<readonly InvoiceLine[]>(() => {
    const { lines } = this.draft();
    if (!('url' in lines)) return of(lines);
    return this.server
      .send<InvoiceLine[]>(lines)
      .pipe(map(reply => (reply.isUsable && isPricedLineList(reply.value, reply.text) ? reply.value : null)));
  }, []);
  protected readonly lines = linkedSignal(() => this.received.value());
  /** Whether leaving would lose lines. Unchanged lines of a saved invoice are safe on the server. */
  private readonly hasUnsavedLines = computed(
    () => !('url' in this.draft().lines) || this.lines() !== this.received.value() || !!this.findUnsavedProductError(),
  );

  protected readonly approval = recordForm({
    defaults: () => ({ userid: '', password: '' }),
    disableUntilValid: true,
    waitFor: this.received,
    validate: () => this.findUnsavedProductError(),
    beforeSaving: () => this.questions.ask({ header: 'Confirm', message: 'Are you sure want to Submit?' }),
    request: login => this.draft().save(this.lines(), login),
    successResponse: () => this.draft().successResponse ?? { [invoiceSaved]: '' },
    howToCheck: () => this.draft().howToCheck,
  });

  /** The line whose product is being changed. */
  protected readonly edited = signal<InvoiceLine | undefined>(undefined);
  protected readonly products = createProductChoice(
    listResource<DealerProduct>(() => {
      const line = this.edited();
      const query = { dealername: this.draft().dealerid, serviceprovider: line?.serviceprovider };
      return line && get('/esim/getDealerProduct', query);
    }),
    this.edited,
  );
  protected readonly product = linkedSignal(() => this.products.present());

  private readonly actionColumns: Record<'Edit' | 'Delete', Column<InvoiceLine>> = {
    Edit: {
      button: 'Edit',
      findRowError: () => this.findUnsavedProductError(),
      onClick: line => this.edited.set(line),
    },
    Delete: {
      button: 'Delete',
      isDestructive: true,
      confirmation: { header: ' Delete', message: 'Are you sure you want to remove?' },
      onClick: removed => {
        if (this.edited() === removed) this.edited.set(undefined);
        this.lines.update(lines => lines.filter(line => line !== removed));
      },
    },
  };
  protected readonly columns = computed((): Column<InvoiceLine>[] => {
    const { columns, actions } = this.draft().kind;
    return [...columns, ...actions.map(action => this.actionColumns[action])];
  });

  private readonly panel = viewChild<ElementRef<HTMLElement>>('panel');

  constructor() {
    guardUnsavedChanges({ hasUnsavedChanges: this.hasUnsavedLines });
    // The panel opens above the lines and may be scrolled out of view. The focus scrolls to it.
    afterRenderEffect(() => this.edited() && this.panel()?.nativeElement.focus());
  }

  /** Returns an error if a new product is selected but not yet saved, because the line would keep its old product. */
  private findUnsavedProductError() {
    const line = this.edited();
    const hasUnsavedProduct = line && this.product() && this.product() !== this.products.present();
    return hasUnsavedProduct ? `Please save or clear the new product for ${line.imei} first` : undefined;
  }

  protected changeProduct(changed: InvoiceLine) {
    const { itemid, itemname, validityperiod, rate, purchaserate, description } = this.products.find(this.product())!;
    const newProduct = { productid: itemid, productname: itemname, validityperiod, rate, purchaserate, description };
    this.lines.update(lines => lines.map(line => (line === changed ? { ...line, ...newProduct } : line)));
    this.edited.set(undefined);
  }
}
