import { Component, inject, signal } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import {
  createConfirmedUpload,
  createDeviceSearch,
  FoundDevice,
  foundDeviceColumns,
  removalQuestion,
  createDeviceReturnAction,
} from '../found-devices';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';

/** Takes devices back from dealers, either one at a time or in bulk from a spreadsheet. */
@Component({
  selector: 'app-device-return-details',
  imports: [ListPage, SheetRowsComponent, SearchComponent],
  template: `
    <app-list-page heading="Device return" [table]="table" [(current)]="current">
      <ng-container ngProjectAs="[search]">
        <app-search [resource]="devices" />
        <app-sheet-rows [upload]="returnUpload" />
      </ng-container>
    </app-list-page>
  `,
})
export class DeviceReturnDetailsPage {
  private readonly userId = inject(DealerSession).dealer.userId;
  private readonly sendDeviceReturn = createDeviceReturnAction();

  protected readonly current = signal<FoundDevice | undefined>(undefined);
  protected readonly devices = createDeviceSearch();

  protected readonly returnUpload = createConfirmedUpload<{ imeino: string }>(
    { imeino: 'required' },
    devices => post('/esim/deletebulkimeino', devices, { dealername: this.userId }),
    'Please search for the devices to see whether their dealer still has them.',
  );

  protected readonly table: Table<FoundDevice> = {
    rows: this.devices,
    key: 'imeino',
    prompt: 'Search for a box or an IMEI to see the devices that can be returned.',
    emptyMessage: 'No device found',
    columns: foundDeviceColumns,
    actions: [
      {
        label: 'Remove',
        isDestructive: true,
        cancelIfRowsChanged: true,
        confirmation: removalQuestion,
        when: () => !!this.devices.value().length,
        onRow: device => this.returnDevice(device),
      },
    ],
  };

  private async returnDevice(device: FoundDevice) {
    if (!(await this.sendDeviceReturn(device))) return;
    this.current.set(undefined);
    this.devices.showFullList();
  }
}
