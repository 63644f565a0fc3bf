import { Component, inject } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { titleCaseAssetCategories } from '../../shared/vehicles/asset-categories';
import { VehicleFormComponent } from '../vehicle-form/vehicle-form.component';
import type { FormKind } from '../vehicle-form/vehicle-records';

/** Sets up a vehicle for a customer. */
@Component({
  selector: 'app-vehicle-creation',
  imports: [VehicleFormComponent],
  template: `<app-vehicle-form [kind]="kind" />`,
})
export class VehicleCreationPage {
  protected readonly kind: FormKind = {
    heading: 'Vehicle creation',
    categories: titleCaseAssetCategories,
    isCreation: true,
    noProvider: 'null',
  };

  constructor() {
    void inject(Dialogs).presentToast('Enter all the fields to create');
  }
}
