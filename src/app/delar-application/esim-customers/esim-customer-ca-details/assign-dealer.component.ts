import { Component, inject, input, signal } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popup } from '@app/blocks/popup/popup';
import { Popups } from '@app/blocks/popup/popups';
import { listResource, mapResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { DealerlistComponent } from '../../shared/dealers/dealerlist.component';

/** A device and the dealer who currently has it. */
export interface AssignedDevice {
  imei: string;
  assigndealer: string;
}

/**
 * Lets the user review the selected devices before assigning them to another dealer. The table shows who currently has
 * each device, and the user can remove devices from it.
 */
@Component({
  selector: 'app-assign-dealer',
  imports: [ListPage],
  template: `<app-list-page popup heading="Assign to a dealer" [table]="table" />`,
})
export class AssignDealerComponent {
  readonly popup = inject<Popup<string[]>>(Popup);

  readonly value = input.required<Pick<AssignedDevice, 'imei'>[]>();
  private readonly selectedDevices = this.value;

  private readonly devices = listResource<AssignedDevice>(() => post('/esim/getAssignimei', this.selectedDevices()));
  private readonly removedDevices = signal<readonly AssignedDevice[]>([]);
  protected readonly remainingDevices = mapResource(this.devices, devices =>
    devices.filter(device => !this.removedDevices().includes(device)),
  );

  protected readonly table: Table<AssignedDevice> = {
    rows: this.remainingDevices,
    emptyCells: { text: '--' },
    columns: [
      { field: 'imei', title: 'IMEI No' },
      { field: 'assigndealer', title: 'Assign Dealer' },
      { button: 'Remove', onClick: device => this.removedDevices.update(devices => [...devices, device]) },
    ],
    actions: [
      {
        label: 'Assign',
        primary: true,
        when: this.devices.loaded,
        run: () => this.closeWithImeis(),
      },
    ],
  };

  private closeWithImeis() {
    const imeis = this.remainingDevices.value().map(({ imei }) => imei);
    void this.popup.close(imeis);
  }
}

/**
 * Creates a function that lets the user assign devices to a sub-dealer. It resolves to `undefined` unless the server
 * confirmed the transfer.
 */
export function createDeviceTransfer() {
  const popups = inject(Popups);
  return async (devices: readonly { imei: string }[]) => {
    const imeis = await popups.open(AssignDealerComponent, { value: devices.map(({ imei }) => ({ imei })) });
    if (!imeis) return undefined;
    return popups.open(DealerlistComponent, { imeis });
  };
}
