import { Component, inject } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { EsimDevice } from '../../shared/cards/esim-device';
import { buildActivationLine, manufacturerCompanyId } from '../../shared/service-requests/request-lines';
import { createInvoiceBoxFields } from '../../shared/supply/box-fields';
import { RequestDetailsComponent } from './request-details.component';

/** A device that a dealer has bought. */
export interface SoldDevice extends EsimDevice {
  carequestdate?: string | null;
}

const emptyMessage = 'CA Request not available';

/** Lists the devices that a dealer has bought, and requests their activation. */
@Component({
  selector: 'app-esim-dealer-detail',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="eSIM activation" [table]="table">
      <app-search search [resource]="devices" />
    </app-list-page>
  `,
})
export class EsimDealerDetailPage {
  private readonly popups = inject(Popups);
  private readonly dealer = inject(DealerSession).dealer.userId;

  protected readonly devices = searchResource<SoldDevice, 'invoiceno' | 'serialno'>({
    fields: createInvoiceBoxFields('esim'),
    request: box => this.sold(box),
    fullListRequest: () => this.sold({ invoiceno: '', serialno: '' }),
    nothingFoundMessage: emptyMessage,
  });

  protected readonly table: Table<SoldDevice> = {
    rows: this.devices,
    key: 'imei',
    ticks: 'many',
    emptyMessage,
    emptyCells: { text: '--' },
    columns: [
      { field: 'vltdsno', title: 'VLTD No' },
      { field: 'serialno', title: 'Box No' },
      { field: 'iccidno1', title: 'ICCID No 1' },
      { field: 'iccidno2', title: 'ICCID No 2' },
      { field: 'imei', title: 'IMEI No', rowHeader: true },
      { field: 'sim1', title: 'SIM 1' },
      { field: 'sim2', title: 'SIM 2' },
      { field: 'slotno', title: 'Slot No' },
    ],
    actions: [
      {
        label: 'Request activation',
        primary: true,
        requiresUnchangedRows: true,
        onTicked: devices => this.ask(devices),
      },
    ],
    exports: [excelFile<SoldDevice>('Commercial Activation Request', undefined, '')],
  };

  /** Builds the request for the devices of an invoice or a box. Empty strings select all devices. */
  private sold({ invoiceno, serialno }: { invoiceno: string; serialno: string }) {
    return get('/esim/getDealerEsimSalesAll', {
      companyid: manufacturerCompanyId,
      invoiceno: invoiceno.trim(),
      dealer: this.dealer,
      serialno: serialno.trim(),
    });
  }

  private async ask(devices: readonly SoldDevice[]) {
    const value = devices.map(buildActivationLine);
    if (await this.popups.open(RequestDetailsComponent, { value })) this.devices.clear();
  }
}
