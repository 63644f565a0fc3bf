import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { titleCaseAssetCategories } from '../../shared/vehicles/asset-categories';
import { CompanyCreation } from '../../shared/companies/company-creation';
import { getCustomerFormError, requireTenDigits } from '../../shared/companies/customer-rules';
import { EsimDevice } from '../../shared/cards/esim-device';
import { emptyVehicle, createVehicleSaver } from './new-vehicle';

/** Adds a vehicle with the given device for an end user, whose phone number doubles as the company ID. */
@Component({
  selector: 'app-end-user-creation',
  imports: [IonButton, recordParts],
  template: `
    @let fields = vehicleForm.entries;
    <app-record-form
      popup
      heading="New vehicle for an end user"
      [subject]="device().imei"
      submitLabel="Add"
      [record]="vehicleForm"
    >
      <app-input label="Contact number" type="tel" [formField]="fields.contactNo" />
      <app-input label="Address" [formField]="fields.address" />
      <app-input label="Plate number" autocapitalize="characters" [formField]="fields.plateNo" />
      <app-choice-field label="Asset category" [choices]="categories" [formField]="fields.assetCategory" />
      <app-input label="Engine number" [formField]="fields.engineno" />
      <app-input label="Chassis number" [formField]="fields.chassisno" />
      <ion-button foot fill="outline" (click)="vehicleForm.clear()">Clear</ion-button>
    </app-record-form>
  `,
})
export class EndUserCreationComponent {
  private readonly companyCreation = inject(CompanyCreation);
  private readonly saveVehicle = createVehicleSaver();

  readonly value = input.required<EsimDevice>();
  protected readonly device = this.value;

  protected readonly categories = titleCaseAssetCategories;
  protected readonly vehicleForm = recordForm({
    defaults: () => ({ contactNo: '', address: '', ...emptyVehicle }),
    optionalFields: ['engineno', 'chassisno'],
    rules: ({ contactNo }) => requireTenDigits(contactNo),
    validate: ({ contactNo }, isValid) => (isValid ? undefined : getCustomerFormError(contactNo)),
    showMessageAs: 'toast',
    beforeSaving: ({ contactNo }) => this.isNumberFree(contactNo),
    save: ({ contactNo, address, ...vehicle }) =>
      this.saveVehicle(vehicle, { companyId: contactNo, contactNo, imeiNo: this.device().imei, address }),
    dedupeKey: () => this.device().imei,
  });

  /**
   * The last contact number that was available. We don't check it again on a retry: if the response to the first
   * attempt was lost, the customer may already exist, and the number would be reported as taken.
   */
  private lastFreeNumber = '';

  private async isNumberFree(contactNo: string) {
    if (contactNo === this.lastFreeNumber) return true;
    const { accepted: isFree } = await this.companyCreation.checkContactNumberAvailability(contactNo);
    if (isFree) this.lastFreeNumber = contactNo;
    return isFree;
  }
}
