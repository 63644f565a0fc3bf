import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { today } from '@app/services/today';
import { createCardExport } from '../../shared/cards/card-files';

/** A dealer's request for commercial activation (CA), and the service request (SR) that the provider created for it. */
export interface ProviderRequest {
  carequestid: string;
  distributor: string;
  carequestdate: string;
  carequestqty: string;
  srno: string;
  srdate: string;
  srStatus: string;
}

const emptyCellsInFullList = { text: '-----' };
const emptyCellsInSearchResult = { text: '----' };

/** Sends a query parameter as just its name, without "=". The server expects this when we request the full list. */
const parameterWithoutValue = null;

const requestsPath = '/sensorise/getSensoriseCARequest';

/**
 * Lists the commercial activation (CA) requests that were sent to the provider. Users can download each request's
 * ICCIDs as a spreadsheet.
 */
@Component({
  selector: 'app-ca-request',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="Provider CA requests" [table]="table">
      <app-search search [resource]="requests" />
    </app-list-page>
  `,
})
export class CARequestPage {
  private readonly companyId = inject(DealerSession).dealer.companyId;
  private readonly exportIccids = createCardExport<{ iccidno: string }>([['iccidno', 'ICCID']]);

  protected readonly requests = searchResource<ProviderRequest, 'carequestno' | 'srno' | 'srdate' | 'srstatus'>({
    fields: {
      carequestno: { label: 'CA request', kind: 'id' },
      srno: { label: 'SR number', kind: 'id' },
      srdate: { label: 'SR date', kind: 'day', max: today },
      srstatus: 'SR status',
    },
    request: entries => get(requestsPath, { companyid: this.companyId, ...entries }),
    fullListRequest: () =>
      get(requestsPath, {
        companyid: this.companyId,
        carequestno: '',
        srno: '',
        srdate: '',
        srstatus: parameterWithoutValue,
      }),
    nothingFoundMessage: 'SR status not available',
    keepRowsUntil: 'resultsFound',
  });

  protected readonly table: Table<ProviderRequest> = {
    rows: this.requests,
    emptyCells: () => (this.requests.isSearchResult() ? emptyCellsInSearchResult : emptyCellsInFullList),
    columns: [
      { field: 'carequestid', title: 'CA Request Number' },
      { field: 'distributor', title: 'Distributor' },
      { field: 'carequestdate', title: 'Request Date', kind: 'date' },
      { field: 'carequestqty', title: 'Request Quantity', kind: 'number' },
      { field: 'srno', title: 'SR Number' },
      { field: 'srdate', title: 'SR Date', kind: 'date' },
      { field: 'srStatus', title: 'SR Status' },
      { button: 'Download', title: 'Download', onClick: request => this.downloadIccids(request) },
    ],
  };

  private downloadIccids({ carequestid }: ProviderRequest) {
    return this.exportIccids(get('/sensorise/getSensoriseDownloadICCIDno', { companyid: this.companyId, carequestid }));
  }
}
