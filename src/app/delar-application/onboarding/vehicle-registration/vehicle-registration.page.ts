import { Component } from '@angular/core';
import { upperCaseAssetCategories } from '../../shared/vehicles/asset-categories';
import { VehicleFormComponent } from '../vehicle-form/vehicle-form.component';
import type { FormKind } from '../vehicle-form/vehicle-records';

/** Sets up a vehicle for a customer. */
@Component({
  selector: 'app-vehicle-registration',
  imports: [VehicleFormComponent],
  template: `<app-vehicle-form [kind]="kind" />`,
})
export class VehicleRegistrationPage {
  protected readonly kind: FormKind = {
    heading: 'Vehicle registration',
    categories: upperCaseAssetCategories,
    isCreation: false,
    noProvider: '',
  };
}
