/*
 * Lets a dealer search bought devices, tick several and request their activation in one go. The
 * search resource feeds the table, and both the filtered and the full list come from the same
 * request builder. Ticked rows are converted to request lines and handed to a popup, which does
 * the saving; the page clears its list only once the popup reports success.
 */
import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { EsimDevice } from '../../shared/cards/esim-device';
import { buildActivationLine, manufacturerCompanyId } from '../../shared/service-requests/request-lines';
import { createBoughtBoxSearchFields } from '../../shared/supply/box-fields';
import { RequestDetailsComponent } from './request-details.component';

/** A device that a dealer has bought. */
export interface SoldDevice extends EsimDevice {
  carequestdate?: string | null;
}

/**
 * Shared by the search and the table, so that both show the same text when there are no devices.
 */
const noDevicesMessage = 'CA Request not available';

/** Lists the devices that a dealer has bought but not requested activation for yet, and lets the user request it. */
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
  /**
   * Declared before `devices`, whose request functions read it. Class fields initialize in order,
   * so a request built during construction would otherwise see `undefined`.
   */
  private readonly userId = inject(DealerSession).dealer.userId;

  protected readonly devices = searchResource<SoldDevice, 'invoiceno' | 'serialno'>({
    fields: createBoughtBoxSearchFields('esim'),
    request: entries => this.buildDevicesRequest(entries),
    fullListRequest: () => this.buildDevicesRequest({ invoiceno: '', serialno: '' }),
    nothingFoundMessage: noDevicesMessage,
  });

  protected readonly table: Table<SoldDevice> = {
    rows: this.devices,
    key: 'imei',
    ticks: 'many',
    emptyMessage: noDevicesMessage,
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
        cancelIfRowsChanged: true,
        onTicked: devices => this.requestActivation(devices),
      },
    ],
    exports: [{ kind: 'sheet', title: 'Commercial Activation Request', skipIfEmpty: true }],
  };

  /** Builds the request for the devices in an invoice or box. Pass empty strings to get all devices. */
  private buildDevicesRequest({ invoiceno, serialno }: { invoiceno: string; serialno: string }) {
    // Trimming turns ' 12 ' into '12'. An entry of only spaces becomes an empty string, so it acts
    // like a field that was left blank.
    return get('/esim/getDealerEsimSalesAll', {
      companyid: manufacturerCompanyId,
      invoiceno: invoiceno.trim(),
      dealer: this.userId,
      serialno: serialno.trim(),
    });
  }

  private async requestActivation(devices: readonly SoldDevice[]) {
    // `map` also passes the index and the array, so a second parameter added to
    // `buildActivationLine` would receive the index here.
    const lines = devices.map(buildActivationLine);
    // Resolves when the popup is done. A falsy result, such as when nothing was saved, leaves the
    // list as it is, so the user can try again.
    const isSaved = await this.popups.open(RequestDetailsComponent, { value: lines });
    // The rows were loaded before the request was saved, so they no longer match what is still
    // open for activation.
    if (isSaved) this.devices.clear();
  }
}
