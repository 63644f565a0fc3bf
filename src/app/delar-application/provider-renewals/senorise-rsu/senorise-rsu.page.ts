import { Component, inject } from '@angular/core';
import { Answers, fileRows } from '@app/blocks/answers';
import { sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { ExportExcelService } from '@app/services/export/export-excel.service';
import { latest } from '@app/services/latest';
import { phoneLayout } from '@app/services/phone/device';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { BatchLine, batchSheet, linesOf } from '../renewal-batch';
import { DetailsComponent } from './details.component';

export interface RenewalBatch {
  rsuid: string;
  rsudate: string;
  noofunits: string | number;
  createdby: string;
}

/** The batches of cards (RSU) that were sent to the provider for renewal. */
@Component({
  selector: 'app-senorise-rsu',
  imports: [ListPage, SheetRowsComponent],
  template: `
    <app-list-page heading="Renewal batches" [of]="table">
      <app-sheet-rows search [of]="cards" />
    </app-list-page>
  `,
})
export class SenoriseRSUPage {
  private readonly answers = inject(Answers);
  private readonly excel = inject(ExportExcelService);
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);

  protected readonly batches = latest(
    () => this.server.list<RenewalBatch>(get('/sensorise/getSensoriseRSUSummary')),
    [],
  );
  protected readonly cards = batchSheet(() => this.batches.reload());

  protected readonly table: Table<RenewalBatch> = {
    rows: this.batches,
    key: 'rsuid',
    none: 'No batches',
    empty: { text: '---', also: [0, ','] },
    columns: [
      { field: 'rsuid', title: 'RSU Number' },
      { field: 'rsudate', title: 'RSU Date', kind: 'date' },
      { field: 'noofunits', title: 'No of Units', kind: 'number' },
      { field: 'createdby', title: 'Created by' },
      {
        button: phoneLayout.matches ? 'Details' : 'View Details',
        press: ({ rsuid }) => void this.popups.open(DetailsComponent, { value: rsuid }),
      },
      { button: 'Download', press: ({ rsuid }) => void this.download(rsuid) },
    ],
    actions: [{ label: 'Update SR status', icon: 'refresh-outline', run: () => void this.updateStatus() }],
    exports: [sheet('Sensorise RSU', undefined, '')],
  };

  private async download(rsuid: string) {
    const { accepted, value } = await this.answers.send<BatchLine[]>(linesOf(rsuid), {
      accepted: fileRows,
      loader: false,
    });
    if (!accepted) return;
    await this.excel.generateExcel({
      headers: ['VLTD No', 'Iccid No', 'SIM 1', 'SIM 2', 'IMEI', 'Dealer', 'SR No', 'SR Date', 'SR Status'],
      data: value!.map(line => [
        line.vltd,
        line.iccidno1,
        line.sim1,
        line.sim2,
        line.imei,
        line.dealerid,
        line.srno,
        line.srdate,
        line.srstatus,
      ]),
    });
  }

  /** The server asks the provider what became of all lines. */
  private updateStatus() {
    return this.answers.tell(get('/sensorise/getSensoriseRSURefresh'), { accepted: 'SR Status Updated Successfully' });
  }
}
