import { Component, DestroyRef, effect, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { map } from 'rxjs';
import { ServerActions } from '@app/blocks/server-actions';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { generateUnusedVin, noUnusedVinMessage } from '@app/components/vehicle-registration/vehicle-registration';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { get, put, toPathSegments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import type { Stored } from '@app/services/session/stored';
import { Progress } from '@app/services/progress';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { upperCaseAssetCategories } from '../../shared/vehicles/asset-categories';
import { buildVehicleAsset } from './vehicle-records';

const emptyVehicle = { plateNo: '', imeiNo: '', assert: '', fleetManager: '' };

/** Placeholder that the server expects for a vehicle without a fleet manager. */
const noFleetManager = 'No Fleet';

/** Form for adding a vehicle to a company, with one of the company's unused devices. */
@Component({
  selector: 'app-add-company-vehicle',
  imports: [recordParts],
  template: `
    @let entries = vehicleForm.entries;
    <app-record-form popup noun="vehicle" [subject]="selectedCompany().companyName" [record]="vehicleForm">
      <app-input label="Plate number" autocapitalize="characters" [formField]="entries.plateNo" />
      <app-choice-field label="IMEI" [choices]="imeis" [formField]="entries.imeiNo" />
      <app-choice-field label="Asset category" [choices]="categories" [formField]="entries.assert" />
      <app-choice-field label="Fleet manager" [choices]="managers" [formField]="entries.fleetManager" />
    </app-record-form>
  `,
})
export class AddCompanyVehiclePage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly destroyRef = inject(DestroyRef);
  private readonly dealerLists = inject(DealerLists);
  readonly popup = inject<Popup>(Popup);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly progress = inject(Progress);

  readonly selectedCompany = input.required<Stored['selectedCompanyData']>();

  protected readonly categories = upperCaseAssetCategories;
  protected readonly imeis = serverResource(() => {
    const companyFilter = toPathSegments(JSON.stringify({ companyID: this.selectedCompany().companyId }));
    return this.server.loadChoicesByKey(get(`/api/vts/superadmin/company/unused/device${companyFilter}`), 'imeiNo');
  }, []);
  protected readonly managers = serverResource(
    () =>
      this.dealerLists
        .loadFleetManagerNames(this.selectedCompany())
        .pipe(map(names => (names?.length === 0 ? [noFleetManager] : names))),
    [],
  );

  protected readonly vehicleForm = recordForm({
    defaults: () => emptyVehicle,
    save: vehicle => this.saveVehicle(vehicle),
    dedupeKey: ({ imeiNo }) => imeiNo,
    afterSaving: async () => {
      // Check this before closing the popup, because closing it destroys this component too.
      const hasUserLeft = this.destroyRef.destroyed;
      await this.popup.close();
      if (!hasUserLeft) await this.router.navigateByUrl('/dashboard');
    },
  });

  constructor() {
    const { imeiNo, fleetManager } = this.vehicleForm.entries;
    // Preselect the device if the company has only one unused device, for example right after it was assigned.
    effect(() => {
      const imeis = this.imeis.value();
      if (imeis.length === 1) imeiNo().value.set(imeis[0]);
    });
    effect(() => {
      if (this.managers.value()[0] === noFleetManager) fleetManager().value.set(noFleetManager);
    });
  }

  private async saveVehicle(vehicle: typeof emptyVehicle) {
    const company = this.selectedCompany();
    const vin = await generateUnusedVin(company.companyId, vin => this.isVinTaken(vin));
    if (!vin) {
      void this.dialogs.presentToast(noUnusedVinMessage, 'error');
      return false;
    }
    return this.serverActions.submit(put('/api/vts/company/assets', buildVehicleAsset(vehicle, vin, company)), {
      successResponse: { persisted: 'This Vehicle Presisted Successfully!' },
      noResponseHint: 'Please check the company’s vehicles to see whether it was added.',
      // Recognise retries by the device's IMEI, because each attempt generates a new VIN.
      dedupeKey: `new vehicle of ${vehicle.imeiNo}`,
      showMessageAs: 'toast',
    });
  }

  /** Returns whether a vehicle already has this VIN, or `undefined` if we got no usable response. */
  private async isVinTaken(vin: string) {
    const request = get(`/api/vts/company/assets/validate/vin${toPathSegments(vin)}`);
    const response = await this.progress.track(this.server.loadText(request));
    if (response === null) return undefined;
    // Despite how it sounds, "available" means that a vehicle already has this VIN.
    return response === 'available';
  }
}
