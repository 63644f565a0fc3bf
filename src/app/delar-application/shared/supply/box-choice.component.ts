import { Component, computed, inject, input, model } from '@angular/core';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { latest } from '@app/services/latest';
import { get, Query } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { maker } from '@app/services/session/maker';

export const noBox = { carequestid: '', invoiceno: '', serialno: '' };
/** Named like the keys that it is sent with. */
export type ChosenBox = typeof noBox;

/** Where the choices come from. Without requests, the user begins with an invoice. */
export interface BoxLists {
  requests?: string;
  invoices: string;
  boxes: string;
  /** Who sold the boxes, if not the user's own company. */
  companyid?: string;
}

export const requestedBoxes: Record<'esim' | 'sensorise', BoxLists> = {
  esim: { requests: '/esim/getCaRequest', invoices: '/esim/getDealerCAInvoice', boxes: '/esim/getInvoiceSerial' },
  sensorise: {
    requests: '/sensorise/getCaRequest',
    invoices: '/sensorise/getDealerCAInvoice',
    boxes: '/sensorise/getInvoiceSerial',
  },
};
export const boughtBoxes: Record<'esim' | 'sensorise', BoxLists> = {
  esim: { invoices: '/esim/getDealerInvoice', boxes: '/esim/getInvoiceSerial', companyid: maker.companyId },
  sensorise: {
    invoices: '/sensorise/getDealerInvoice',
    boxes: '/sensorise/getInvoiceSerial',
    companyid: maker.companyId,
  },
};

/**
 * Leads from a request for activation to one of its invoices and on to a box, as far as the user wants. A new choice
 * ends those that depend on it, so that none is sent that nobody sees.
 */
@Component({
  selector: 'app-box-choice',
  imports: [ChoiceFieldComponent],
  template: `
    @if (lists().requests) {
      <app-choice-field
        class="tool"
        label="CA request"
        placeholder="CA request"
        [choices]="requests"
        [value]="carequestid()"
        (valueChange)="choose($event)"
      />
    }
    @if (!lists().requests || invoices.value().length || invoices.failed()) {
      <app-choice-field
        class="tool"
        label="Invoice"
        placeholder="Invoice"
        [choices]="invoices"
        [value]="invoiceno()"
        (valueChange)="choose(carequestid(), $event)"
      />
    }
    @if (boxes.value().length || boxes.failed()) {
      <app-choice-field
        class="tool"
        label="Box"
        placeholder="Box"
        [choices]="boxes"
        [value]="chosen().serialno"
        (valueChange)="choose(carequestid(), invoiceno(), $event)"
      />
    }
  `,
  styles: ':host { display: contents }',
})
export class BoxChoiceComponent {
  private readonly server = inject(Server);
  private readonly user = inject(DealerSession).dealer;

  readonly lists = input.required<BoxLists>();
  readonly chosen = model.required<ChosenBox>();

  private readonly companyid = computed(() => this.lists().companyid ?? this.user.companyId);
  protected readonly carequestid = computed(() => this.chosen().carequestid);
  protected readonly invoiceno = computed(() => this.chosen().invoiceno);

  protected readonly requests = latest(() => this.words(this.lists().requests), []);
  protected readonly invoices = latest(() => {
    const { requests, invoices } = this.lists();
    const carequestid = this.carequestid();
    return requests ? this.words(carequestid && invoices, { carequestid }) : this.words(invoices);
  }, []);
  protected readonly boxes = latest(() => {
    const [companyid, invoiceno] = [this.companyid(), this.invoiceno()];
    return invoiceno ? this.server.words(get(this.lists().boxes, { companyid, invoiceno })) : undefined;
  }, []);

  protected choose(carequestid = '', invoiceno = '', serialno = '') {
    this.chosen.set({ carequestid, invoiceno, serialno });
  }

  private words(path?: string, query?: Query) {
    const dealer = { companyid: this.companyid(), dealer: this.user.userId };
    return path ? this.server.words(get(path, { ...dealer, ...query })) : undefined;
  }
}
