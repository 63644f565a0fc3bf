import { Component, inject, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { Column } from '@app/blocks/data-grid/column';
import { Action } from '@app/blocks/list-page/action';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { lookUp } from '@app/blocks/list-page/look-up';
import { latest } from '@app/services/latest';
import { openPaths } from '@app/services/server/open-paths';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';

/** A device of a request for commercial activation. */
export interface ReportedDevice {
  imeino: string;
  iccidno: string;
  invoiceno: string;
  /** The box. */
  serialno: string;
  requestdate: string;
  cardactivationdate: string;
  cardenddate: string;
  cardstatus: string;
}

/** The devices of a dealer's request for commercial activation, down to one invoice or one box. */
@Component({
  selector: 'app-ca-report',
  imports: [ChoiceFieldComponent, IonButton, ListPage],
  template: `
    <app-list-page
      heading="CA report"
      first="Choose a CA request to see its devices."
      [rows]="devices"
      [columns]="columns"
      [actions]="actions"
      [empty]="{ text: '----No Data----' }"
    >
      <form class="tool" search (submit)="$event.preventDefault(); devices.search()">
        <app-choice-field
          class="tool"
          label="CA request"
          placeholder="CA request"
          [choices]="requests"
          [(value)]="request"
        />
        @if (invoices.value().length) {
          <app-choice-field
            class="tool"
            label="Invoice"
            placeholder="Invoice"
            [choices]="invoices"
            [(value)]="invoice"
          />
        }
        @if (boxes.value().length) {
          <app-choice-field class="tool" label="Box" placeholder="Box" [choices]="boxes" [(value)]="box" />
        }
        <input
          #iccidEntry
          class="tool"
          type="search"
          placeholder="ICCID"
          aria-label="ICCID"
          [value]="iccid()"
          (input)="iccid.set(iccidEntry.value.trim())"
        />
        <input
          #imeiEntry
          class="tool"
          type="search"
          placeholder="IMEI"
          aria-label="IMEI"
          [value]="imei()"
          (input)="imei.set(imeiEntry.value.trim())"
        />
        <ion-button class="tool" fill="outline" type="submit" [disabled]="!request()">Search</ion-button>
      </form>
    </app-list-page>
  `,
})
export class CaReportPage {
  private readonly server = inject(Server);
  private readonly user = inject(DealerSession).dealer;
  private readonly dealer = { companyid: this.user.companyId, dealer: this.user.userId };

  /** A choice ends those that depend on it, so that none is sent that nobody sees. */
  protected readonly request = signal<string | undefined>('');
  protected readonly invoice = linkedSignal<string | undefined, string | undefined>({
    source: this.request,
    computation: () => '',
  });
  protected readonly box = linkedSignal<string | undefined, string | undefined>({
    source: this.invoice,
    computation: () => '',
  });
  protected readonly iccid = signal('');
  protected readonly imei = signal('');

  protected readonly requests = latest(() => this.server.words(get('/sensorise/getCaRequest', this.dealer)), []);
  protected readonly invoices = latest(() => {
    const carequestid = this.request();
    return carequestid
      ? this.server.words(get('/sensorise/getDealerCAInvoice', { ...this.dealer, carequestid }))
      : undefined;
  }, []);
  protected readonly boxes = latest(() => {
    const invoiceno = this.invoice();
    return invoiceno
      ? this.server.words(get('/sensorise/getInvoiceSerial', { companyid: this.user.companyId, invoiceno }))
      : undefined;
  }, []);

  protected readonly devices = lookUp<ReportedDevice>(() =>
    get(openPaths.activationReport, {
      ...this.dealer,
      carequestid: this.request(),
      invoiceno: this.invoice(),
      serialno: this.box(),
      iccidno: this.iccid(),
      imeino: this.imei(),
    }),
  );

  protected readonly columns: Column<ReportedDevice>[] = [
    { field: 'imeino', title: 'IMEI No', width: 150 },
    { field: 'iccidno', title: 'ICCID No', width: 180 },
    { field: 'invoiceno', title: 'Invoice No', width: 120 },
    { field: 'serialno', title: 'Box No', width: 110 },
    { field: 'requestdate', title: 'Request Date', width: 130, kind: 'date' },
    { field: 'cardactivationdate', title: 'Card Activated Date', width: 150, kind: 'date' },
    { field: 'cardenddate', title: 'Card End Date', width: 130, kind: 'date' },
    { field: 'cardstatus', title: 'Card Status', width: 110 },
  ];

  protected readonly actions: Action<ReportedDevice>[] = [{ label: 'Clear', run: () => this.clear() }];

  private clear() {
    for (const entry of [this.request, this.iccid, this.imei]) entry.set('');
    this.devices.clear();
  }
}
