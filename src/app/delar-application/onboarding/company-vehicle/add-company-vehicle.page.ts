import { Component, DestroyRef, effect, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { map } from 'rxjs';
import { ServerActions } from '@app/blocks/server-actions';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { findFreeVin, noFreeVinMessage } from '@app/components/vehicle-registration/vehicle-registration';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { get, put, pathSegments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import type { Stored } from '@app/services/session/stored';
import { Progress } from '@app/services/progress';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { upperCaseAssetCategories } from '../../shared/vehicles/asset-categories';
import { buildVehicleAsset } from './vehicle-records';

const noVehicle = { plateNo: '', imeiNo: '', assert: '', fleetManager: '' };

/** Adds a new vehicle with one of the customer's devices. */
@Component({
  selector: 'app-add-company-vehicle',
  imports: [recordParts],
  template: `
    @let entries = vehicle.entries;
    <app-record-form popup noun="vehicle" [subject]="selectedCompany().companyName" [record]="vehicle">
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
  private readonly lists = inject(DealerLists);
  readonly popup = inject<Popup>(Popup);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly progress = inject(Progress);

  readonly selectedCompany = input.required<Stored['selectedCompanyData']>();

  protected readonly categories = upperCaseAssetCategories;
  protected readonly imeis = serverResource(() => {
    const asked = pathSegments(JSON.stringify({ companyID: this.selectedCompany().companyId }));
    return this.server.loadChoicesByKey(get(`/api/vts/superadmin/company/unused/device${asked}`), 'imeiNo');
  }, []);
  protected readonly managers = serverResource(
    () =>
      this.lists
        .loadFleetManagerNames(this.selectedCompany())
        .pipe(map(found => (found?.length === 0 ? ['No Fleet'] : found))),
    [],
  );

  protected readonly vehicle = recordForm({
    defaults: () => noVehicle,
    save: vehicle => this.save(vehicle),
    dedupeKey: ({ imeiNo }) => imeiNo,
    afterSaving: async () => {
      const isHere = !this.destroyRef.destroyed;
      await this.popup.close();
      if (isHere) await this.router.navigateByUrl('/dashboard');
    },
  });

  constructor() {
    // Select the device that was just assigned to the company.
    effect(() => {
      const [imei, another] = this.imeis.value();
      if (imei && !another) this.vehicle.entries.imeiNo().value.set(imei);
    });
    effect(() => {
      if (this.managers.value()[0] === 'No Fleet') this.vehicle.entries.fleetManager().value.set('No Fleet');
    });
  }

  private async save(vehicle: typeof noVehicle) {
    const company = this.selectedCompany();
    const vin = await findFreeVin(company.companyId, async vin => {
      const request = get(`/api/vts/company/assets/validate/vin${pathSegments(vin)}`);
      const answer = await this.progress.track(this.server.loadText(request));
      return answer === null ? undefined : answer === 'available';
    });
    if (!vin) {
      void this.dialogs.presentToast(noFreeVinMessage, 'refusal');
      return false;
    }
    return this.serverActions.submit(put('/api/vts/company/assets', buildVehicleAsset(vehicle, vin, company)), {
      successResponse: { persisted: 'This Vehicle Presisted Successfully!' },
      howToCheck: 'Please check the company’s vehicles to see whether it was added.',
      // Identify the request by its IMEI, because each attempt generates another vehicle id.
      dedupeKey: `new vehicle of ${vehicle.imeiNo}`,
      showMessageAs: 'toast',
    });
  }
}
