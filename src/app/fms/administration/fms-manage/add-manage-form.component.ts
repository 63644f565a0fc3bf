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
/** Provider for components that manage the vehicles of a haulier. */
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
