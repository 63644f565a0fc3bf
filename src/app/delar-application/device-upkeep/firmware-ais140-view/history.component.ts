import { Component, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Firmware, firmwareColumns } from './firmware';

/** Lists every firmware version stored for a state. The "Firmware" page itself only shows the latest one. */
@Component({
  selector: 'app-history',
  imports: [ListPage],
  template: `<app-list-page popup heading="Firmware history {{ firmware().state }}" [table]="table" />`,
})
export class HistoryComponent {
  readonly value = input.required<Partial<Firmware>>();
  protected readonly firmware = this.value;

  protected readonly table: Table<Firmware> = {
    rows: listResource<Firmware>(() => get('/global/getFirmwareUploadDetails', { state: this.firmware().state })),
    emptyCells: { text: '0' },
    columns: firmwareColumns,
  };
}
