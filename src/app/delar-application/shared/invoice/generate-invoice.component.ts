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
import { Column } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { Questions } from '@app/blocks/questions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { dayText } from '@app/services/dates';
import { latest } from '@app/services/latest';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { approvedLines, DealerProduct, InvoiceHeader, InvoiceKind, InvoiceLine } from './invoice-kinds';

export const invoiceSaved = 'Invoice Details Saved Successfully';

/**
 * Shows the priced lines that the server proposes for an invoice, and has them approved with the login of the accounts.
 * It hands back `invoiceSaved`, or nothing when it was left.
 */
@Component({
  selector: 'app-generate-invoice',
  imports: [DataGridComponent, IonButton, recordParts],
  template: `
    @let login = approval.entries;
    <app-record-form popup holdsEntries heading="Invoice Details" size="large" verb="Submit" [record]="approval">
      <div class="head">
        <p>
          Dealer: <b>{{ head().dealerid }}</b>
        </p>
        <p>
          Invoice date: <b>{{ today }}</b>
        </p>
      </div>
      @if (edited(); as line) {
        <div #panel class="panel" tabindex="-1">
          <p>
            IMEI No: <b>{{ line.imei }}</b>
          </p>
          <app-choice-field label="Product Name" [choices]="products" [textOf]="nameOf" [(value)]="product" />
          <ion-button [disabled]="!product()" (click)="changeProduct(line)">Save</ion-button>
          <ion-button fill="outline" (click)="edited.set(undefined)">Clear</ion-button>
        </div>
      }
      <app-data-grid key="imei" [rows]="lines()" [columns]="columns()" [empty]="kind().empty" />
      <div class="login">
        <app-input label="User ID" placeholder="Enter the User Id" autocomplete="off" [formField]="login.userid" />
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

  readonly kind = input.required<InvoiceKind>();
  readonly value = input.required<readonly InvoiceLine[]>();
  readonly head = input.required<Pick<InvoiceHeader, 'dealerid'>>();

  protected readonly today = dayText();
  protected readonly nameOf = ({ itemname }: DealerProduct) => itemname;

  protected readonly lines = linkedSignal(() => this.value());
  protected readonly approval = recordForm({
    fresh: () => ({ userid: '', password: '' }),
    waits: true,
    missing: () => {
      const [line, product] = [this.edited(), this.product()];
      const isForgotten = line && product && product.itemname !== line.productname;
      return isForgotten && `Save or clear the new product of ${line.imei} first`;
    },
    before: () => this.questions.ask({ header: 'Confirm', message: 'Are you sure want to Submit?' }),
    request: ({ userid: username, password }) =>
      post('/esim/saveEsimInvoiceApproved', approvedLines(this.lines(), this.kind()), {
        dealername: this.head().dealerid,
        username,
        password,
      }),
    accepted: { [invoiceSaved]: '' },
  });

  /** The line that is being given another product. */
  protected readonly edited = signal<InvoiceLine | undefined>(undefined);
  protected readonly products = latest(() => {
    const line = this.edited();
    const query = { dealername: this.head().dealerid, serviceprovider: line?.serviceprovider };
    return line && this.server.list<DealerProduct>(get('/esim/getDealerProduct', query));
  }, []);
  protected readonly product = linkedSignal(() =>
    this.products.value().find(({ itemname }) => itemname === this.edited()?.productname),
  );

  protected readonly columns = computed((): Column<InvoiceLine>[] => [
    ...this.kind().columns,
    ...(this.kind().changes ? [{ button: 'Edit', press: (line: InvoiceLine) => this.edited.set(line) }] : []),
    {
      button: 'Delete',
      removes: true,
      ask: { header: ' Delete', message: 'Are you sure you want to remove?' },
      press: removed => {
        if (this.edited() === removed) this.edited.set(undefined);
        this.lines.update(lines => lines.filter(line => line !== removed));
      },
    },
  ]);

  private readonly panel = viewChild<ElementRef<HTMLElement>>('panel');

  constructor() {
    // It opens above the lines, which may be scrolled out of its sight.
    afterRenderEffect(() => this.edited() && this.panel()?.nativeElement.focus());
  }

  protected changeProduct(changed: InvoiceLine) {
    const { itemid, itemname, validityperiod, rate, purchaserate, description } = this.product()!;
    const taken = { productid: itemid, productname: itemname, validityperiod, rate, purchaserate, description };
    this.lines.update(lines => lines.map(line => (line === changed ? { ...line, ...taken } : line)));
    this.edited.set(undefined);
  }
}
