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
 * Lists the devices that will be assigned to another dealer, with their current dealers. The user can remove devices
 * from the list.
 */
@Component({
  selector: 'app-assign-dealer',
  imports: [ListPage],
  template: `<app-list-page popup heading="Assign to a dealer" [table]="table" />`,
})
export class AssignDealerComponent {
  readonly popup = inject<Popup<string[]>>(Popup);

  readonly value = input.required<Pick<AssignedDevice, 'imei'>[]>();

  private readonly devices = listResource<AssignedDevice>(() => post('/esim/getAssignimei', this.value()));
  private readonly removed = signal<readonly AssignedDevice[]>([]);
  protected readonly lines = mapResource(this.devices, devices =>
    devices.filter(each => !this.removed().includes(each)),
  );

  protected readonly table: Table<AssignedDevice> = {
    rows: this.lines,
    emptyCells: { text: '--' },
    columns: [
      { field: 'imei', title: 'IMEI No' },
      { field: 'assigndealer', title: 'Assign Dealer' },
      { button: 'Remove', onClick: line => this.removed.update(removed => [...removed, line]) },
    ],
    actions: [
      {
        label: 'Assign',
        primary: true,
        when: this.devices.loaded,
        run: () => void this.popup.close(this.lines.value().map(({ imei }) => imei)),
      },
    ],
  };
}

/**
 * Returns a function that assigns devices to a sub-dealer. The result of that function is `undefined` if nothing was
 * changed.
 */
export function stockTransfer() {
  const popups = inject(Popups);
  return async (devices: readonly { imei: string }[]) => {
    const imeis = await popups.open(AssignDealerComponent, { value: devices.map(({ imei }) => ({ imei })) });
    return imeis && popups.open(DealerlistComponent, { imeis });
  };
}
