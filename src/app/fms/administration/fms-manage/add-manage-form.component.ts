import { Component, input } from '@angular/core';
import { FleetFormComponent } from '@app/components/fleet-form/fleet-form.component';
import { FleetWay } from '@app/components/fleet-form/fleet-way';
import { FleetRow } from '@app/components/fleet-form/vehicle-entry';

const haulierWay: FleetWay = { odometer: '', noOperator: '', repeatsImei: false, tellsAssignment: false };

@Component({
  selector: 'app-add-manage-form',
  imports: [FleetFormComponent],
  providers: [{ provide: FleetWay, useValue: haulierWay }],
  template: `<app-fleet-form [value]="value()" />`,
})
export class AddManageFormComponent {
  readonly value = input<FleetRow>();
}
