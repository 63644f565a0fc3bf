/*
 * Loads the devices of one box, identified by company and box number, and lists them in a popup.
 */
import { Component, inject, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { DealerSession } from '@app/services/session/dealer-session';
import { buildBoxDevicesRequest, BoxedDevice } from '../boxes';

/** Lists the devices in a box. */
@Component({
  selector: 'app-esim-view-production',
  imports: [ListPage],
  template: `<app-list-page popup heading="Box {{ boxNumber() }}" [table]="devices" />`,
})
export class EsimViewProductionComponent {
  private readonly companyId = inject(DealerSession).dealer.companyId;

  readonly value = input.required<string>();
  /**
   * The same signal under a clearer name, not a copy. The input itself is called `value` because
   * that is the key the opener passes.
   */
  protected readonly boxNumber = this.value;

  /**
   * The box number is read inside a function because Angular throws an error if a required input
   * is read before it has been set, as it would be during construction.
   */
  protected readonly devices: Table<BoxedDevice> = {
    rows: listResource<BoxedDevice>(() => buildBoxDevicesRequest(this.companyId, this.boxNumber())),
    columns: [
      { field: 'iccidno1', title: 'ICCID No' },
      { field: 'simno1', title: 'SIM No' },
      { field: 'imei', title: 'IMEI No', rowHeader: true },
      { field: 'vltdsno', title: 'VLTD No' },
    ],
  };
}
