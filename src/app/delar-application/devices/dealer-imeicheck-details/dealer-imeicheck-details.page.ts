import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { get } from '@app/services/server/request';
import { DealerLists } from '../../shared/dealers/dealer-lists';

export interface DealerDevice {
  imeiNo: string;
  simcardNo: string;
  deviceManufacturer: string;
  deviceModel: string;
  /** The dealer or agency that currently has the device. */
  currentAgency: string;
}

/** Lists the selected dealer's devices. */
@Component({
  selector: 'app-dealer-imeicheck-details',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="IMEIs by dealer" [table]="table">
      <app-search search [resource]="devices" />
    </app-list-page>
  `,
})
export class DealerImeicheckDetailsPage {
  private readonly lists = inject(DealerLists);

  protected readonly devices = searchResource<DealerDevice, 'dealername'>({
    fields: { dealername: { label: 'Dealer', choices: () => this.lists.loadEsimDealers(), required: true } },
    request: ({ dealername }) => get('/global/getimeinolist', { dealername }),
    nothingFoundMessage: 'No record found',
    searchOnChange: true,
  });

  protected readonly table: Table<DealerDevice> = {
    rows: this.devices,
    prompt: 'Choose a dealer to see their devices.',
    columns: [
      { field: 'imeiNo', title: 'IMEI No' },
      { field: 'simcardNo', title: 'SIM No' },
      { field: 'deviceManufacturer', title: 'Manufacturer' },
      { field: 'deviceModel', title: 'Device Model' },
      { field: 'currentAgency', title: 'Current Agency' },
    ],
  };
}
