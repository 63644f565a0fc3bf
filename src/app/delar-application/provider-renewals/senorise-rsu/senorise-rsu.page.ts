import { Component, inject } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
import { ServerActions } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { listResource } from '@app/services/server-resource';
import { phoneLayout } from '@app/services/phone/device';
import { get } from '@app/services/server/request';
import { createCardExport } from '../../shared/cards/card-files';
import { BatchLine, createBatchUpload, buildBatchLinesRequest } from '../renewal-batch';
import { DetailsComponent } from './details.component';
import { missingValueDashes } from '../empty-cells';

export interface RenewalBatch {
  rsuid: string;
  rsudate: string;
  noofunits: string | number;
  createdby: string;
}

/** Lists the batches of cards (RSUs) that were sent to the provider for renewal. Users can also upload a new batch. */
@Component({
  selector: 'app-senorise-rsu',
  imports: [ListPage, SheetRowsComponent],
  template: `
    <app-list-page heading="Renewal batches" [table]="table">
      <app-sheet-rows search [upload]="batchUpload" />
    </app-list-page>
  `,
})
export class SenoriseRSUPage {
  private readonly serverActions = inject(ServerActions);
  private readonly popups = inject(Popups);
  private readonly exportCards = createCardExport<BatchLine>([
    ['vltd', 'VLTD No'],
    ['iccidno1', 'Iccid No'],
    ['sim1', 'SIM 1'],
    ['sim2', 'SIM 2'],
    ['imei', 'IMEI'],
    ['dealerid', 'Dealer'],
    ['srno', 'SR No'],
    ['srdate', 'SR Date'],
    ['srstatus', 'SR Status'],
  ]);

  protected readonly batches = listResource<RenewalBatch>(() => get('/sensorise/getSensoriseRSUSummary'));
  protected readonly batchUpload = createBatchUpload(() => this.batches.reload());

  protected readonly table: Table<RenewalBatch> = {
    rows: this.batches,
    key: 'rsuid',
    emptyMessage: 'No batches',
    emptyCells: missingValueDashes,
    columns: [
      { field: 'rsuid', title: 'RSU Number' },
      { field: 'rsudate', title: 'RSU Date', kind: 'date' },
      { field: 'noofunits', title: 'No of Units', kind: 'number' },
      { field: 'createdby', title: 'Created by' },
      {
        button: phoneLayout.matches ? 'Details' : 'View Details',
        onClick: ({ rsuid }) => void this.popups.open(DetailsComponent, { value: rsuid }),
      },
      { button: 'Download', onClick: ({ rsuid }) => this.exportCards(buildBatchLinesRequest(rsuid)) },
    ],
    actions: [{ label: 'Update SR status', icon: 'refresh-outline', run: () => void this.updateStatus() }],
    exports: [{ ...excelFile('Sensorise RSU'), skipIfEmpty: true }],
  };

  /** Makes the server fetch the latest status of the service requests (SRs) from the provider. */
  private updateStatus() {
    return this.serverActions.submit(get('/sensorise/getSensoriseRSURefresh'), {
      successResponse: 'SR Status Updated Successfully',
      isIdempotent: true,
    });
  }
}
