import { Component, input } from '@angular/core';
import { FleetFormComponent } from '@app/components/fleet-form/fleet-form.component';
import { FleetConfig } from '@app/components/fleet-form/fleet-config';
import { VehicleRow } from '@app/components/fleet-form/vehicle-form-value';
import { get } from '@app/services/server/request';

const haulierFleetConfig: FleetConfig = {
  buildVehiclesRequest: ({ companyId, userId }) => get('/global/assetsinfo', { companyId, userId }),
  defaultOdometer: '',
  noOperatorId: '',
  sendsImeiTwice: false,
  showsAssignmentMessage: false,
};
/**
 * Configures the shared vehicle form and table for hauliers. Add it to the `providers` of every haulier component that
 * uses them.
 */
export const haulierFleetConfigProvider = { provide: FleetConfig, useValue: haulierFleetConfig };

@Component({
  selector: 'app-add-manage-form',
  imports: [FleetFormComponent],
  providers: [haulierFleetConfigProvider],
  template: `<app-fleet-form [value]="value()" />`,
})
export class AddManageFormComponent {
  readonly value = input<VehicleRow>();
}
