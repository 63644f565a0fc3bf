import { Component, inject } from '@angular/core';
import { Column } from '@app/blocks/data-grid/column';
import { Action } from '@app/blocks/list-page/action';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Popups } from '@app/blocks/popup/popups';
import { latest } from '@app/services/latest';
import { openLink } from '@app/services/open-link';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Firmware, firmwareColumns } from './firmware';
import { HistoryComponent } from './history.component';

/** The newest firmware of each state, with its document and its forerunners. */
@Component({
  selector: 'app-firmware-ais140-view',
  imports: [ListPage],
  template: `
    <app-list-page
      heading="AIS-140 firmware"
      [rows]="uploads"
      [columns]="columns"
      [actions]="actions"
      [empty]="{ text: '0' }"
    />
  `,
})
export class FirmwareAis140ViewPage {
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);

  protected readonly uploads = latest(() => this.server.list<Firmware>(get('/global/getMaxFirmwareUploadDetails')), []);
  protected readonly columns: Column<Firmware>[] = [
    ...firmwareColumns,
    { button: 'Download', press: ({ uploadfile }) => void openLink(uploadfile) },
  ];
  protected readonly actions: Action<Firmware>[] = [
    { label: 'History', icon: 'time-outline', onRow: value => void this.popups.open(HistoryComponent, { value }) },
  ];
}
