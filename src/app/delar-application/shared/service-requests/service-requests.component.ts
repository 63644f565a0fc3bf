import { Component, computed, inject, input } from '@angular/core';
import { ServerActions, removalDefaults } from '@app/blocks/server-actions';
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

const deviceSheet: [keyof EsimDevice, string][] = [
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

/** Lists the service requests of one kind, with search by number, details, export and removal. */
@Component({
  selector: 'app-service-requests',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page [heading]="of().heading" [of]="table">
      <app-search search [of]="requests" />
    </app-list-page>
  `,
})
export class ServiceRequestsComponent<R extends object> {
  private readonly serverActions = inject(ServerActions);
  private readonly popups = inject(Popups);
  private readonly write = createCardExport<EsimDevice>(deviceSheet);
  private readonly companyid = inject(DealerSession).dealer.companyId;

  readonly of = input.required<RequestList<R>>();

  protected readonly requests = searchResource<R, 'requestNo'>({
    fields: { requestNo: { label: () => this.of().numberLabel, kind: 'id', required: true } },
    request: ({ requestNo }) => this.of().search(this.companyid, requestNo),
    fullList: () => this.of().all(this.companyid),
    nothingFoundMessage: () => this.of().none,
    previousRows: 'stay',
  });

  protected readonly columns = computed((): Column<R>[] => [
    ...this.of().columns,
    { button: 'Download', title: 'Download', press: request => this.write(this.devicesOf(request)) },
    {
      button: 'View',
      title: 'View',
      press: request => void this.popups.open(ViewComponent, { value: this.devicesOf(request) }),
    },
    {
      button: 'Remove',
      title: 'Remove',
      removes: true,
      ask: { header: ' Delete', message: 'Are you sure you want to delete?' },
      press: request => void this.remove(request),
    },
  ]);

  protected readonly table: Table<R> = {
    rows: this.requests,
    key: request => String(request[this.of().key] ?? ''),
    emptyCells: () => ({ text: this.requests.isSearchResult() ? '----' : '---', alsoEmpty: [0] }),
    columns: this.columns,
    exports: () => [excelFile<R>(this.of().file)],
  };

  private devicesOf(request: R) {
    return this.of().devices(this.companyid, request);
  }

  private async remove(request: R) {
    const expected = { accepted: this.of().removed, ...removalDefaults };
    if (await this.serverActions.submit(this.of().remove(request), expected)) this.requests.showFullList();
  }
}
