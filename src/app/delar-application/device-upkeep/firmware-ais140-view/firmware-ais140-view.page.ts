import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { listResource } from '@app/services/server-resource';
import { openLink } from '@app/services/open-link';
import { get } from '@app/services/server/request';
import { Firmware, firmwareColumns } from './firmware';
import { HistoryComponent } from './history.component';

/** Lists the latest firmware for each state. Users can download it and look up earlier versions. */
@Component({
  selector: 'app-firmware-ais140-view',
  imports: [ListPage],
  template: `<app-list-page heading="Firmware" [table]="table" />`,
})
export class FirmwareAis140ViewPage {
  private readonly popups = inject(Popups);

  protected readonly table: Table<Firmware> = {
    rows: listResource<Firmware>(() => get('/global/getMaxFirmwareUploadDetails')),
    emptyCells: { text: '0' },
    columns: [...firmwareColumns, { button: 'Download', onClick: ({ uploadfile }) => void openLink(uploadfile) }],
    actions: [{ label: 'History', icon: 'time-outline', onRow: firmware => this.showHistory(firmware) }],
  };

  private showHistory(firmware: Firmware) {
    void this.popups.open(HistoryComponent, { value: firmware });
  }
}
