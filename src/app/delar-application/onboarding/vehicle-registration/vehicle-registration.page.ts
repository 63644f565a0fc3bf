import { Component } from '@angular/core';
import { upperCaseAssetCategories } from '../../shared/vehicles/asset-categories';
import { VehicleFormComponent } from '../vehicle-form/vehicle-form.component';
import type { VehiclePageOptions } from '../vehicle-form/vehicle-records';

/**
 * Sets up a vehicle for a customer. "Vehicle creation" uses the same form with different fields and looser validation.
 */
@Component({
  selector: 'app-vehicle-registration',
  imports: [VehicleFormComponent],
  template: `<app-vehicle-form [pageOptions]="pageOptions" />`,
})
export class VehicleRegistrationPage {
  protected readonly pageOptions: VehiclePageOptions = {
    heading: 'Vehicle registration',
    categories: upperCaseAssetCategories,
    showsKnownAddresses: false,
    asksForOdometer: false,
    asksForRegistrationDetails: true,
    hasStrictFormats: true,
    missingProvider: '',
  };
}
