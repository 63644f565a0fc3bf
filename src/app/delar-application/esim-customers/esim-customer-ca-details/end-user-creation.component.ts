import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { titleCaseAssetCategories } from '../../shared/vehicles/asset-categories';
import { CompanyCreation } from '../../shared/companies/company-creation';
import { getCustomerFormError, requireTenDigits } from '../../shared/companies/customer-rules';
import { EsimDevice } from '../../shared/cards/esim-device';
import { noVehicle, savingVehicles } from './new-vehicle';

/** Creates a vehicle with a device for an end user. The end user's phone number serves as the company id. */
@Component({
  selector: 'app-end-user-creation',
  imports: [IonButton, recordParts],
  template: `
    @let entries = vehicle.entries;
    <app-record-form
      popup
      heading="New vehicle for an end user"
      [subject]="value().imei"
      submitLabel="Add"
      [record]="vehicle"
    >
      <app-input label="Contact number" type="tel" [formField]="entries.contactNo" />
      <app-input label="Address" [formField]="entries.address" />
      <app-input label="Plate number" autocapitalize="characters" [formField]="entries.plateNo" />
      <app-choice-field label="Asset category" [choices]="categories" [formField]="entries.assetCategory" />
      <app-input label="Engine number" [formField]="entries.engineno" />
      <app-input label="Chassis number" [formField]="entries.chassisno" />
      <ion-button foot fill="outline" (click)="vehicle.clear()">Clear</ion-button>
    </app-record-form>
  `,
})
export class EndUserCreationComponent {
  private readonly companies = inject(CompanyCreation);
  private readonly save = savingVehicles();

  readonly value = input.required<EsimDevice>();

  protected readonly categories = titleCaseAssetCategories;
  protected readonly vehicle = recordForm({
    defaults: () => ({ contactNo: '', address: '', ...noVehicle }),
    optional: ['engineno', 'chassisno'],
    rules: ({ contactNo }) => requireTenDigits(contactNo),
    validate: ({ contactNo }, isValid) => !isValid && getCustomerFormError(contactNo),
    showMessageAs: 'toast',
    beforeSaving: ({ contactNo }) => this.isFree(contactNo),
    save: ({ contactNo, address, ...vehicle }) =>
      this.save(vehicle, { companyId: contactNo, contactNo, imeiNo: this.value().imei, address }),
    dedupeKey: () => this.value().imei,
  });

  /**
   * The last contact number that was free. It isn't checked again on a retry: if the response to the first attempt was
   * lost, the number may be in use by now, but by this very customer.
   */
  private freeNumber = '';

  private async isFree(contactNo: string) {
    if (contactNo !== this.freeNumber && !(await this.companies.checkNumberAvailability(contactNo)).accepted)
      return false;
    this.freeNumber = contactNo;
    return true;
  }
}
