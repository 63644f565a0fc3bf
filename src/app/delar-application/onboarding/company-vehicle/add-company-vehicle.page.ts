import { Component, DestroyRef, effect, inject, input, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { firstValueFrom, map } from 'rxjs';
import { Answers } from '@app/blocks/answers';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { Dialogs } from '@app/services/dialogs';
import { latest } from '@app/services/latest';
import { get, put, segments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import type { Stored } from '@app/services/session/session';
import { assetCategories } from '../../shared/vehicles/asset-categories';
import { freeVin, noFreeVin } from '../free-vin';
import { assetRecord } from './vehicle-records';

/** Fits one of a customer's devices into a new vehicle. */
@Component({
  selector: 'app-add-company-vehicle',
  imports: [ChoiceFieldComponent, formParts, IonButton, PopupComponent],
  template: `
    <app-popup heading="Add">
      <form id="vehicle" [formRoot]="vehicle">
        <app-input label="Plate number" [formField]="vehicle.plateNo" />
        <app-choice-field label="IMEI" [choices]="imeis" [formField]="vehicle.imeiNo" />
        <app-choice-field label="Asset category" [choices]="categories" [formField]="vehicle.assert" />
        <app-choice-field label="Fleet manager" [choices]="managers" [formField]="vehicle.fleetManager" />
      </form>
      <ion-button foot type="submit" form="vehicle" [disabled]="vehicle().submitting()">Save</ion-button>
    </app-popup>
  `,
  styles: `
    form {
      display: grid;
      gap: 16px;
    }
  `,
})
export class AddCompanyVehiclePage {
  private readonly answers = inject(Answers);
  private readonly dialogs = inject(Dialogs);
  private readonly left = inject(DestroyRef);
  readonly popup = inject<Popup>(Popup);
  private readonly router = inject(Router);
  private readonly server = inject(Server);

  readonly selectedCompany = input.required<Stored['selectedCompanyData']>();

  protected readonly categories = assetCategories;
  protected readonly imeis = latest(() => {
    const asked = segments(JSON.stringify({ companyID: this.selectedCompany().companyId }));
    return this.server
      .list<{ imeiNo: string }>(get(`/api/vts/superadmin/company/unused/device${asked}`))
      .pipe(map(devices => devices && devices.map(({ imeiNo }) => imeiNo)));
  }, []);
  protected readonly managers = latest(() => {
    const { companyId, userId } = this.selectedCompany();
    const asked = segments(JSON.stringify({ branchID: companyId, companyID: companyId, userId }));
    return this.server
      .list<{ fleetManager: string }>(get(`/api/vts/company/fleetmanager${asked}`))
      .pipe(map(found => found && (found.length ? found.map(({ fleetManager }) => fleetManager) : ['No Fleet'])));
  }, []);

  private readonly draft = signal({ plateNo: '', imeiNo: '', assert: '', fleetManager: '' });
  protected readonly vehicle = form(
    this.draft,
    vehicle => {
      required(vehicle.plateNo);
      required(vehicle.imeiNo, { message: 'Assign Imei Properlly' });
      required(vehicle.assert);
      required(vehicle.fleetManager);
    },
    { submission: { action: () => this.save() } },
  );

  constructor() {
    effect(() => {
      if (this.managers.value()[0] === 'No Fleet') this.vehicle.fleetManager().value.set('No Fleet');
    });
  }

  private async save() {
    const company = this.selectedCompany();
    const vehicle = this.draft();
    let isSilent = false;
    const vin = await freeVin(company.companyId, async vin => {
      const answer = await firstValueFrom(
        this.server.text(get(`/api/vts/company/assets/validate/vin${segments(vin)}`)),
      );
      isSilent = answer === null;
      return answer === 'available';
    });
    if (!vin || isSilent) {
      const problem = vin ? 'The VIN could not be checked. Please try again.' : noFreeVin;
      return this.dialogs.presentToast(problem, 'refusal');
    }
    const isSaved = await this.answers.tell(put('/api/vts/company/assets', assetRecord(vehicle, vin, company)), {
      accepted: { persisted: 'This Vehicle Presisted Successfully!' },
      by: 'toast',
    });
    if (!isSaved) return;
    const isHere = !this.left.destroyed;
    await this.popup.close();
    if (isHere) await this.router.navigateByUrl('/dashboard');
  }
}
