import { Component, input } from '@angular/core';
import { FleetFormComponent } from '@app/components/fleet-form/fleet-form.component';
import { FleetWay } from '@app/components/fleet-form/fleet-way';
import { FleetRow } from '@app/components/fleet-form/vehicle-entry';
import { get } from '@app/services/server/request';

const haulierWay: FleetWay = {
  vehicles: ({ companyId, userId }) => get('/global/assetsinfo', { companyId, userId }),
  odometer: '',
  noOperator: '',
  repeatsImei: false,
  tellsAssignment: false,
};
export const inHaulierWay = { provide: FleetWay, useValue: haulierWay };

@Component({
  selector: 'app-add-manage-form',
  imports: [FleetFormComponent],
  providers: [inHaulierWay],
  template: `<app-fleet-form [value]="value()" />`,
})
export class AddManageFormComponent {
  readonly value = input<FleetRow>();
}
