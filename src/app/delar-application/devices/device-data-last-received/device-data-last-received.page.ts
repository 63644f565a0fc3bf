/*
 * Builds a page with one search field, the company, and a table of that company's devices. The
 * chosen company's ID goes into a server request, and the rows that come back fill the table,
 * which can also be exported to Excel. The search resource holds the shared state: the search box
 * edits it and the table reads it. A button on each row leads to that device's details.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { DealerLists } from '../../shared/dealers/dealer-lists';

export interface DeviceLastReport {
  imeino: string;
  plateno: string;
  devicemodel: string;
  simno: string;
  /** Empty if the device has never sent data. */
  lastreceived: string;
  status: string;
}

/** Shows when each of a company's devices last sent data. */
@Component({
  selector: 'app-device-data-last-received',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="Data last received" [table]="table">
      <app-search search [resource]="devices" />
    </app-list-page>
  `,
})
export class DeviceDataLastReceivedPage {
  private readonly lists = inject(DealerLists);
  private readonly router = inject(Router);

  /**
   * Must stay above `table`, whose initializer reads it, because class fields are set in the order
   * they're written.
   */
  protected readonly devices = searchResource<DeviceLastReport, 'companyid'>({
    fields: { companyid: { label: 'Company', choices: () => this.lists.loadCompanyIds(), required: true } },
    request: ({ companyid }) => get(serverPaths.lastReceived, { companyid }),
    searchOnChange: true,
    keepInUrl: true,
  });

  protected readonly table: Table<DeviceLastReport> = {
    rows: this.devices,
    prompt: 'Choose a company to see when its devices last sent data.',
    emptyMessage: 'This company has no devices',
    columns: [
      { field: 'imeino', title: 'IMEI No' },
      { field: 'plateno', title: 'Plate No' },
      { field: 'devicemodel', title: 'Device Model' },
      { field: 'simno', title: 'SIM No' },
      { field: 'lastreceived', title: 'Last Received', kind: 'date' },
      { field: 'status', title: 'Status' },
      {
        button: 'Details',
        // The row calls it `imeino`, but the query parameter is `imeiNo`, so the destructuring
        // renames it: a row with IMEI 123 opens the page with `?imeiNo=123`.
        onClick: ({ imeino: imeiNo }) =>
          void this.router.navigate(['/tabs-login/imei-full-details'], { queryParams: { imeiNo } }),
      },
    ],
    exports: [excelFile('Device Data Last Received')],
  };
}
