import { Component, inject, input, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { Dialogs } from '@app/services/dialogs';
import { titledCategories } from '../../shared/vehicles/asset-categories';
import { CompanyCreation } from '../../shared/companies/company-creation';
import { customerProblem, tenDigits } from '../../shared/companies/contact-number';
import { EsimDevice } from '../../shared/cards/esim-device';
import { noVehicle, savingVehicles, vehicleRules } from './new-vehicle';

const fresh = { contactNo: '', address: '', ...noVehicle };

/** Fits a device into the vehicle of a customer whose company is named by the customer's phone number. */
@Component({
  selector: 'app-end-user-creation',
  imports: [IonButton, PopupComponent, recordParts],
  template: `
    <app-popup heading="New vehicle of an end user">
      <form id="vehicle" [formRoot]="vehicle">
        <app-input label="Contact number" type="tel" [formField]="vehicle.contactNo" />
        <app-input label="Address" [formField]="vehicle.address" />
        <app-input label="Plate number" [formField]="vehicle.plateNo" />
        <app-choice-field label="Asset category" [choices]="categories" [formField]="vehicle.assetCategory" />
        <app-input label="Engine number" [formField]="vehicle.engineno" />
        <app-input label="Chassis number" [formField]="vehicle.chassisno" />
      </form>
      <span foot="start">IMEI {{ value().imei }}</span>
      <ion-button foot fill="outline" (click)="vehicle().reset(fresh)">Clear</ion-button>
      <ion-button foot type="submit" form="vehicle" [disabled]="vehicle().submitting()">Add</ion-button>
    </app-popup>
  `,
})
export class EndUserCreationComponent {
  private readonly companies = inject(CompanyCreation);
  private readonly dialogs = inject(Dialogs);
  readonly popup = inject<Popup<'Added Successfully'>>(Popup);
  private readonly save = savingVehicles();

  readonly value = input.required<EsimDevice>();

  protected readonly categories = titledCategories;
  protected readonly fresh = fresh;
  private readonly draft = signal(fresh);
  protected readonly vehicle = form(
    this.draft,
    vehicle => {
      tenDigits(vehicle.contactNo);
      required(vehicle.address);
      vehicleRules(vehicle);
    },
    {
      submission: {
        onInvalid: () => void this.dialogs.presentToast(customerProblem(this.draft().contactNo), 'refusal'),
        action: () => this.add(),
      },
    },
  );

  /** Nobody had this number at the first try. Where no answer came then, this very customer may have it now. */
  private freeNumber = '';

  private async add() {
    const { contactNo, address, ...vehicle } = this.draft();
    if (contactNo !== this.freeNumber && !(await this.companies.checkContact(contactNo)).accepted) return;
    this.freeNumber = contactNo;
    const owner = { companyId: contactNo, contactNo, imeiNo: this.value().imei, address };
    if (await this.save(vehicle, owner)) await this.popup.close('Added Successfully');
  }
}
