import { Component, inject } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { titleCaseAssetCategories } from '../../shared/vehicles/asset-categories';
import { VehicleFormComponent } from '../vehicle-form/vehicle-form.component';
import type { VehiclePageOptions } from '../vehicle-form/vehicle-records';

/**
 * Page for setting up a customer's vehicle. "Vehicle registration" shows the same form with different fields and
 * stricter rules.
 */
@Component({
  selector: 'app-vehicle-creation',
  imports: [VehicleFormComponent],
  template: `<app-vehicle-form [pageOptions]="pageOptions" />`,
})
export class VehicleCreationPage {
  protected readonly pageOptions: VehiclePageOptions = {
    heading: 'Vehicle creation',
    categories: titleCaseAssetCategories,
    showsKnownAddresses: true,
    asksForOdometer: true,
    asksForRegistrationDetails: false,
    hasStrictFormats: false,
    missingProvider: 'null',
  };

  constructor() {
    void inject(Dialogs).presentToast('Enter all the fields to create');
  }
}
