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
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { map, of } from 'rxjs';
import { Column } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { noMessage } from '@app/blocks/server-actions';
import { guardUnsavedChanges } from '@app/blocks/unsaved-page-changes';
import { Questions } from '@app/blocks/questions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverResource, listResource } from '@app/services/server-resource';
import { get, Request } from '@app/services/server/request';
import { logUnexpectedResponse, Server } from '@app/services/server/server';
import { createProductChoice } from './accounting-choice';
import { InvoiceDraft } from './invoice-draft';
import { isPricedLineList, DealerProduct, InvoiceLine } from './invoice-kinds';

export const invoiceSuccessText = 'Invoice Details Saved Successfully';

const isRequest = (lines: InvoiceDraft['lines']): lines is Request => 'url' in lines;

/**
 * Shows an invoice's priced lines for review, and saves them using the login for the accounting system. Some kinds of
 * invoice let the user change the lines first. The popup's result is a non-empty string if the server confirms that the
 * invoice was saved, and `undefined` otherwise.
 */
@Component({
  selector: 'app-generate-invoice',
  imports: [DataGridComponent, IonButton, recordParts],
  template: `
    @let login = loginForm.entries;
    <app-record-form popup heading="Invoice Details" size="large" submitLabel="Submit" [record]="loginForm">
      <div class="head">
        <p>
          Dealer: <b>{{ draft().dealerid }}</b>
        </p>
        <p>
          Invoice date: <b>{{ draft().invoicedate }}</b>
        </p>
      </div>
      @if (editedLine(); as line) {
        <div #productPanel class="panel" tabindex="-1">
          <p>
            IMEI No: <b>{{ line.imei }}</b>
          </p>
          <app-choice-field
            label="Product Name"
            [choices]="products.ids"
            [textOf]="products.textOf"
            [formField]="productField"
          />
          <ion-button [disabled]="!products.findRecord(selectedProductId())" (click)="changeProduct(line)"
            >Save</ion-button
          >
          <ion-button fill="outline" (click)="editedLine.set(undefined)">Clear</ion-button>
        </div>
      }
      <!-- Except on phones, the first login field usually has focus when the popup opens. Clicking the lines blurs it
           and would show an error while it's still empty, so reset the form's error state. -->
      <app-data-grid
        [rows]="lines()"
        [columns]="columns()"
        [emptyCells]="draft().emptyCells"
        [loading]="loadedLines.loading()"
        [emptyMessage]="loadedLines.failed() ? 'The lines could not be loaded' : 'No lines'"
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

  /**
   * The lines before the user edits them. A failed request must not look like an empty list, because saving that would
   * remove every line from the invoice.
   */
  protected readonly loadedLines = serverResource<readonly InvoiceLine[]>(() => {
    const { lines } = this.draft();
    if (!isRequest(lines)) return of(lines);
    return this.server.send<InvoiceLine[]>(lines).pipe(
      map(reply => {
        if (!reply.isUsable) return null;
        if (isPricedLineList(reply.value, reply.text)) return reply.value;
        logUnexpectedResponse(lines, reply.value, 'a list of invoice lines', line => isPricedLineList([line], ''));
        return null;
      }),
    );
  }, []);
  protected readonly lines = linkedSignal(() => this.loadedLines.value());
  private readonly hasUnsavedLines = computed(() => {
    const isNewInvoice = !isRequest(this.draft().lines);
    const hasEditedLines = this.lines() !== this.loadedLines.value();
    return isNewInvoice || hasEditedLines || !!this.findUnsavedProductError();
  });

  protected readonly loginForm = recordForm({
    defaults: () => ({ userid: '', password: '' }),
    disableUntilValid: true,
    waitFor: this.loadedLines,
    validate: () => this.findUnsavedProductError(),
    beforeSaving: () => this.questions.ask({ header: 'Confirm', message: 'Are you sure want to Submit?' }),
    request: login => this.draft().buildSaveRequest(this.lines(), login),
    successResponse: () => this.draft().successResponse ?? { [invoiceSuccessText]: noMessage },
    noResponseHint: () => this.draft().noResponseHint,
  });

  /** The line whose product is being changed. */
  protected readonly editedLine = signal<InvoiceLine | undefined>(undefined);
  protected readonly products = createProductChoice(
    listResource<DealerProduct>(() => {
      const line = this.editedLine();
      const query = { dealername: this.draft().dealerid, serviceprovider: line?.serviceprovider };
      return line && get('/esim/getDealerProduct', query);
    }),
    this.editedLine,
  );
  protected readonly selectedProductId = linkedSignal(() => this.products.currentId());
  protected readonly productField = form(this.selectedProductId, product => required(product));

  private readonly buttonColumns: Record<'Edit' | 'Delete', Column<InvoiceLine>> = {
    Edit: {
      button: 'Edit',
      findRowError: () => this.findUnsavedProductError(),
      onClick: line => {
        // If the user has already edited another line, the field would show an error while the products load, because
        // it's still empty.
        this.productField().reset();
        this.editedLine.set(line);
      },
    },
    Delete: {
      button: 'Delete',
      isDestructive: true,
      confirmation: { header: ' Delete', message: 'Are you sure you want to remove?' },
      onClick: line => this.removeLine(line),
    },
  };
  protected readonly columns = computed((): Column<InvoiceLine>[] => {
    const { columns, lineButtons } = this.draft().lineOptions;
    return [...columns, ...lineButtons.map(button => this.buttonColumns[button])];
  });

  private readonly productPanel = viewChild<ElementRef<HTMLElement>>('productPanel');

  constructor() {
    guardUnsavedChanges({ hasUnsavedChanges: this.hasUnsavedLines });
    // The panel opens above the invoice lines and may be off-screen, so focus it to scroll it into view.
    afterRenderEffect(() => {
      if (this.editedLine()) this.productPanel()?.nativeElement.focus();
    });
  }

  /** Returns an error if the user has selected or typed a new product for a line but not saved it yet. */
  private findUnsavedProductError() {
    const line = this.editedLine();
    if (!line) return undefined;
    const selectedId = this.selectedProductId();
    const hasNewProduct = !!selectedId && selectedId !== this.products.currentId();
    const hasUnknownText = !!this.productField().getError('parse');
    const hasUnsavedProduct = hasNewProduct || hasUnknownText;
    return hasUnsavedProduct ? `Please save or clear the new product for ${line.imei} first` : undefined;
  }

  private removeLine(removedLine: InvoiceLine) {
    if (this.editedLine() === removedLine) this.editedLine.set(undefined);
    this.lines.update(lines => lines.filter(line => line !== removedLine));
  }

  protected changeProduct(changedLine: InvoiceLine) {
    // A typed text that isn't one of the choices leaves the previous product selected.
    if (this.productField().invalid()) return;
    const product = this.products.findRecord(this.selectedProductId())!;
    const newLine: InvoiceLine = {
      ...changedLine,
      productid: product.itemid,
      productname: product.itemname,
      validityperiod: product.validityperiod,
      rate: product.rate,
      purchaserate: product.purchaserate,
      description: product.description,
    };
    this.lines.update(lines => lines.map(line => (line === changedLine ? newLine : line)));
    this.editedLine.set(undefined);
  }
}
