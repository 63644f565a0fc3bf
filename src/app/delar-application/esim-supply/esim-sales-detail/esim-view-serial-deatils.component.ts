import { Component, inject, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { Delivery, deliveryExports } from './deliveries';

/** A device in a delivery. Unlike `EsimDevice`, it has the keys `imeino`, `simno1` and `simno2`. */
export interface SoldDevice {
  invoiceno: string;
  vltdsno: string;
  serialno: string;
  iccidno1: string;
  iccidno2: string;
  imeino: string;
  simno1: string;
  simno2: string;
}

/** Lists the devices in a delivery. */
@Component({
  selector: 'app-esim-view-serial-deatils',
  imports: [ListPage],
  template: `<app-list-page popup heading="Delivered devices" [table]="devices" />`,
})
export class EsimViewSerialDeatilsComponent {
  private readonly companyId = inject(DealerSession).dealer.companyId;

  readonly value = input.required<Delivery>();
  private readonly delivery = this.value;

  protected readonly devices: Table<SoldDevice> = {
    rows: listResource<SoldDevice>(() => {
      const { invoiceno, slotno } = this.delivery();
      const query = { companyid: this.companyId, invoiceno, slotno };
      return get('/esim/getEsimSerialNoInvoiceNo', query);
    }),
    columns: [
      { field: 'invoiceno', title: 'Invoice No' },
      { field: 'vltdsno', title: 'VLTD No' },
      { field: 'serialno', title: 'Box No' },
      { field: 'iccidno1', title: 'ICCID No 1' },
      { field: 'iccidno2', title: 'ICCID No 2' },
      { field: 'imeino', title: 'IMEI No', rowHeader: true },
      { field: 'simno1', title: 'SIM No 1' },
      { field: 'simno2', title: 'SIM No 2' },
    ],
    exports: deliveryExports,
  };
}
