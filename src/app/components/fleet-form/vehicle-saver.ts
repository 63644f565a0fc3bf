import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { findChangedEntries } from '@app/blocks/form/changed-entries';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { getVehicleKind } from '@app/services/live/vehicle-outlines';
import { textOrEmpty } from '@app/services/missing-values';
import { looksLikeError } from '@app/services/server/response-meaning';
import { Preferences } from '@app/services/server/preferences';
import { serverUrl, post, type Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import {
  generateUnusedVin,
  VehicleRegistration,
  noUnusedVinMessage,
  VehicleSetupError,
} from '../vehicle-registration/vehicle-registration';
import { AddVehicleProgress } from './add-vehicle-progress';
import { DeviceRegistration } from './device-registration';
import { FleetConfig } from './fleet-config';
import { type VehicleRow, isRefrigerated, noOperator, toFormValue, type VehicleFormValue } from './vehicle-form-value';
import { buildNewVehicle, buildAssetLocation, buildVehicleUpdate } from './vehicle-records';

interface SaveOptions {
  /** All of the company's fleet managers, not just those who can see this vehicle. */
  allManagers: string[];
  /** Zone around the vehicle's location, in the servers' format. */
  zoneCircle?: string;
}

const locationErrorMessage = 'Device location update error';

interface LocationResponse {
  message?: string;
  /** "Success" if the server has created the zone too. */
  geozone?: string;
  geoId?: number | string;
}

/**
 * Saves the vehicle entered in the form. Adding a new one takes several requests. If one of them fails, the user can
 * save again without adding the vehicle twice.
 */
@Injectable()
export class VehicleSaver {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly deviceRegistration = inject(DeviceRegistration);
  private readonly dialogs = inject(Dialogs);
  private readonly vehicleRegistration = inject(VehicleRegistration);
  private readonly preferences = inject(Preferences);
  private readonly progress = inject(AddVehicleProgress);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly snapshot = inject(FleetSnapshot);
  private readonly config = inject(FleetConfig);

  /** VIN of the new vehicle, set once the server has added it. Later steps can still fail. */
  readonly addedVin = signal<string | undefined>(undefined);

  /** The last location we saved (as request JSON) and the ID of its zone, if it has one. */
  private savedLocation?: { requestJson: string; zoneId?: string };

  /**
   * Adds a new vehicle, or updates the one in `editedRow`, and tells the user how it went. Returns whether everything
   * was saved.
   */
  async save(vehicle: VehicleFormValue, options: SaveOptions, editedRow?: VehicleRow) {
    const isSaved = await this.vehicleRegistration.runSteps(async () => {
      if (editedRow) await this.saveEdited(vehicle, options, editedRow);
      else await this.saveNew(vehicle, options);
      return true;
    });
    if (!isSaved) this.progress.stop();
    return !!isSaved;
  }

  private async saveEdited(formValue: VehicleFormValue, options: SaveOptions, editedRow: VehicleRow) {
    const vehicle = await this.mergeWithServer(formValue, editedRow);
    await this.updateVehicle(this.withServerOperatorId(vehicle), editedRow.vin, options);
  }

  private async saveNew(formValue: VehicleFormValue, options: SaveOptions) {
    const vehicle = this.withServerOperatorId(formValue);
    this.progress.start();

    // An earlier attempt may have added the vehicle and then failed at a later step.
    const existingVin = this.addedVin() ?? (await this.findAddedVin(vehicle));
    const vin = existingVin ?? (await this.addVehicleWithDevice(vehicle, options));
    this.addedVin.set(vin);
    // If an earlier attempt added the vehicle, the user may have edited the form since then.
    if (existingVin) await this.updateVehicle(vehicle, vin, options);

    if (isRefrigerated(vehicle.vehicleType)) await this.saveLocation(vehicle, vin, options);
    this.progress.scheduleStep('vehicleSaved');
  }

  private withServerOperatorId(vehicle: VehicleFormValue) {
    return vehicle.operator === noOperator ? { ...vehicle, operator: this.config.noOperatorId } : vehicle;
  }

  /** Returns the VIN of the new vehicle. */
  private async addVehicleWithDevice(vehicle: VehicleFormValue, { allManagers }: SaveOptions) {
    await this.deviceRegistration.registerDevice(vehicle);
    const user = this.session.user();
    const isTaken = (vin: string) => this.vehicleRegistration.isVinTaken(vin);
    const vin = await generateUnusedVin(user.companyId, isTaken, () => this.loadVinRangeSize());
    if (!vin) throw new VehicleSetupError(noUnusedVinMessage);
    const response = await this.vehicleRegistration.addVehicle(
      buildNewVehicle(vehicle, vin, user, allManagers),
      vehicle.imei,
    );
    if (response === undefined) await this.throwUnlessAdded(vehicle);
    else if (response !== 'persisted') throw new VehicleSetupError(' Vehicle not added, Please check the details ');
    this.snapshot.requestUpdate();
    await this.dialogs.presentToast(' Vehicle added successfully!', 'success');
    return vin;
  }

  /**
   * Throws unless the server confirms that the vehicle exists. Call this if we got no usable response to adding it,
   * because the server may have added it anyway.
   */
  private async throwUnlessAdded(vehicle: VehicleFormValue) {
    const isAdded = !!(await this.findAddedVin(vehicle));
    if (!isAdded) throw new VehicleSetupError(noResponseText);
  }

  /** Returns the VIN if the server added the vehicle earlier, but we never got a usable response. */
  private findAddedVin({ imei }: VehicleFormValue) {
    return this.vehicleRegistration.findAddedVin(this.session.user().companyId, imei);
  }

  /**
   * Loads how many different numbers the company's VINs can end with. Returns 0 or `NaN` if the setting is missing or
   * fails to load.
   */
  private async loadVinRangeSize() {
    return Number(await firstValueFrom(this.preferences.loadText('vinGenerationValue')));
  }

  /**
   * Saves the vehicle's location and, if the server created a zone around it, associates that zone with the vehicle.
   */
  private async saveLocation(vehicle: VehicleFormValue, vin: string, { zoneCircle }: SaveOptions) {
    const location = buildAssetLocation(vehicle, vin, this.session.user(), zoneCircle);
    const request = post('/device/addassetlocation', location);
    const requestJson = JSON.stringify(request.body);
    // An earlier attempt may have saved this location but failed to associate its zone.
    const isAlreadySaved = this.savedLocation?.requestJson === requestJson;
    if (!isAlreadySaved) this.savedLocation = { requestJson, zoneId: await this.sendLocation(request) };
    const zoneId = this.savedLocation?.zoneId;
    if (zoneId) await this.associateZone(vin, zoneId);
    await this.dialogs.presentToast('Device location added successfully', 'success');
    if (zoneId) await this.refreshAlertSettings(vin);
  }

  /** Returns the zone's ID, or `undefined` if the server didn't create a zone. */
  private async sendLocation(request: Request) {
    const response = await firstValueFrom(
      this.server.loadRecord<LocationResponse>(request, { requiredField: 'message' }),
    );
    if (response?.message !== 'Success') throw new VehicleSetupError(locationErrorMessage);
    if (response.geozone !== 'Success') return undefined;
    if (!response.geoId) throw new VehicleSetupError(locationErrorMessage);
    return String(response.geoId);
  }

  private async associateZone(vin: string, zoneId: string) {
    const request = post('/zone/geozone/vehicle/associate', { vin, geoIds: [zoneId], operation: 'association' });
    const isAssociated = await firstValueFrom(this.server.loadParsed(request, response => !looksLikeError(response)));
    if (!isAssociated) throw new VehicleSetupError(locationErrorMessage);
  }

  /** Tells the server to reload the vehicle's alert settings, so it starts watching the new zone. */
  private async refreshAlertSettings(vin: string) {
    const request = post(serverUrl('Admin', '/api/alerts/config'), { vin, method: 'alertconfigCache' });
    const response = await firstValueFrom(this.server.loadText(request));
    if (response === 'Done') void this.reportEnabledAlerts();
  }

  /** Waits until the other toasts have closed, because this one would replace them right away. */
  private async reportEnabledAlerts() {
    const { dialogs, session } = this;
    const { sessionNumber } = session;
    let latestToast: Promise<unknown>;
    do {
      latestToast = dialogs.toastDismissed;
      await latestToast;
    } while (latestToast !== dialogs.toastDismissed);
    const hasSessionEnded = session.sessionNumber !== sessionNumber;
    if (!hasSessionEnded) await dialogs.presentToast('Alerts are enabled', 'success');
  }

  /**
   * Applies the user's changes to the latest values from the server. While the form was open, the vehicle may have
   * reported new readings, or another user may have edited it.
   */
  private async mergeWithServer(formValue: VehicleFormValue, editedRow: VehicleRow) {
    const rows = await firstValueFrom(
      this.server.loadList<VehicleRow>(this.config.buildVehiclesRequest(this.session.user())),
    );
    if (!rows) throw new VehicleSetupError(noResponseText);
    const currentRow = rows.find(({ vin }) => vin === editedRow.vin);
    if (!currentRow) throw new VehicleSetupError('The vehicle is no longer in the list.');
    // The form only shows the address up to its first "|". Keep the rest unless the user has edited the address.
    const address = textOrEmpty(currentRow.location?.split('|').slice(1).join('|'));
    const currentValue = { ...toFormValue(currentRow), address };
    const userChanges = findChangedEntries(formValue, toFormValue(editedRow));
    return { ...currentValue, ...userChanges };
  }

  private async updateVehicle(vehicle: VehicleFormValue, vin: string, { allManagers }: SaveOptions) {
    const request = post('/site/update/vehicleinfo', buildVehicleUpdate(vehicle, vin, allManagers));
    const response = await firstValueFrom(this.server.loadText(request));
    // Reload the live fleet even without a response, because the server may have updated the vehicle.
    this.snapshot.requestUpdate();
    const isUpdated = response === 'U';
    if (!isUpdated) throw new VehicleSetupError(response === null ? noResponseText : ' Vehicle not updated !');
    this.selectedVehicle.update(vin, { plateNo: vehicle.plateNo, icon: getVehicleKind(vehicle.vehicleType) });
    await this.dialogs.presentToast(' Vehicle updated successfully!', 'success');
  }
}
