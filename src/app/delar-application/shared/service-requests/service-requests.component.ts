import { Component, computed, inject, input } from '@angular/core';
import { ServerActions, removalOptions } from '@app/blocks/server-actions';
import { Column } from '@app/blocks/data-grid/column';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { DealerSession } from '@app/services/session/dealer-session';
import { createCardExport } from '../cards/card-files';
import { EsimDevice } from '../cards/esim-device';
import { RequestList } from './request-list';
import { ViewComponent } from './view.component';

const exportedColumns: [field: keyof EsimDevice, title: string][] = [
  ['vltdsno', 'VlTD No'],
  ['imei', 'IMEI'],
  ['iccidno1', 'Iccid No 1'],
  ['sim1', 'SIM 1'],
  ['provider1', 'Provider 1'],
  ['imsi1', 'IMSI 1'],
  ['iccidno2', 'Iccid No 2'],
  ['sim2', 'SIM 2'],
  ['provider2', 'Provider 2'],
  ['imsi2', 'IMSI 2'],
];

/** Shared list for the service request pages, e.g. top-ups. Each page passes in its own `RequestList`. */
@Component({
  selector: 'app-service-requests',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page [heading]="requestList().heading" [table]="table">
      <app-search search [resource]="requests" />
    </app-list-page>
  `,
})
export class ServiceRequestsComponent<R extends object> {
  private readonly serverActions = inject(ServerActions);
  private readonly popups = inject(Popups);
  private readonly exportDevices = createCardExport<EsimDevice>(exportedColumns);
  private readonly companyid = inject(DealerSession).dealer.companyId;

  readonly requestList = input.required<RequestList<R>>();

  protected readonly requests = searchResource<R, 'requestNo'>({
    fields: { requestNo: { label: () => this.requestList().numberLabel, kind: 'id', required: true } },
    request: ({ requestNo }) => this.requestList().buildSearchRequest(this.companyid, requestNo),
    fullListRequest: () => this.requestList().buildFullListRequest(this.companyid),
    nothingFoundMessage: () => this.requestList().nothingFoundMessage,
    keepRowsUntil: 'resultsFound',
  });

  protected readonly columns = computed((): Column<R>[] => [
    ...this.requestList().columns,
    {
      button: 'Download',
      title: 'Download',
      onClick: request => this.exportDevices(this.buildDevicesRequest(request)),
    },
    {
      button: 'View',
      title: 'View',
      onClick: request => void this.popups.open(ViewComponent, { value: this.buildDevicesRequest(request) }),
    },
    {
      button: 'Remove',
      title: 'Remove',
      isDestructive: true,
      confirmation: { header: ' Delete', message: 'Are you sure you want to delete?' },
      onClick: request => void this.removeRequest(request),
    },
  ]);

  protected readonly table: Table<R> = {
    rows: this.requests,
    key: request => String(request[this.requestList().numberKey] ?? ''),
    emptyCells: () => ({ text: this.requests.isSearchResult() ? '----' : '---', alsoEmpty: [0] }),
    columns: this.columns,
    exports: () => [excelFile<R>(this.requestList().exportTitle)],
  };

  private buildDevicesRequest(request: R) {
    return this.requestList().buildDevicesRequest(this.companyid, request);
  }

  private async removeRequest(request: R) {
    const { buildRemovalRequest, removalSuccess } = this.requestList();
    const isRemoved = await this.serverActions.submit(buildRemovalRequest(request), {
      successResponse: removalSuccess,
      ...removalOptions,
    });
    if (isRemoved) this.requests.showFullList();
  }
}
