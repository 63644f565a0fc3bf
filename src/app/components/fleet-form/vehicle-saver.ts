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
  /** All fleet managers of the company. */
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
 * Saves the vehicle of one form. A new vehicle takes many requests. If one of them fails, the next attempt continues
 * from the failed step.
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

  /** VIN of the new vehicle, as soon as the server has added it. The steps after that may still fail. */
  readonly addedVin = signal<string | undefined>(undefined);

  /** The JSON of the last saved location, with the id of its zone. */
  private savedLocation?: { requestJson: string; zoneId?: string };

  /**
   * Saves a new vehicle or an `editedRow`, and tells the user the outcome. Returns whether every step has succeeded.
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

    // An earlier attempt may have added the vehicle, and failed at a later step.
    const existingVin = this.addedVin() ?? (await this.findAddedVin(vehicle));
    const vin = existingVin ?? (await this.addVehicleWithDevice(vehicle, options));
    this.addedVin.set(vin);
    // The user may have changed the form since the vehicle was added.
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

  /** Throws if the server has not added the vehicle. It may have added the vehicle although its response was lost. */
  private async throwUnlessAdded(vehicle: VehicleFormValue) {
    const isAdded = !!(await this.findAddedVin(vehicle));
    if (!isAdded) throw new VehicleSetupError(noResponseText);
  }

  /** Returns the VIN if an earlier request has added the vehicle although its response was lost. */
  private findAddedVin({ imei }: VehicleFormValue) {
    return this.vehicleRegistration.findAddedVin(this.session.user().companyId, imei);
  }

  /** Loads how many different numbers the company uses for its VINs; 0 or `NaN` if there is no such setting. */
  private async loadVinRangeSize() {
    return Number(await firstValueFrom(this.preferences.loadText('vinGenerationValue')));
  }

  /** Saves the location, and makes the server watch the zone around it. */
  private async saveLocation(vehicle: VehicleFormValue, vin: string, { zoneCircle }: SaveOptions) {
    const location = buildAssetLocation(vehicle, vin, this.session.user(), zoneCircle);
    const request = post('/device/addassetlocation', location);
    const requestJson = JSON.stringify(request.body);
    // An earlier attempt may have saved the same location, and failed to associate its zone.
    const isAlreadySaved = this.savedLocation?.requestJson === requestJson;
    if (!isAlreadySaved) this.savedLocation = { requestJson, zoneId: await this.sendLocation(request) };
    const zoneId = this.savedLocation?.zoneId;
    if (zoneId) await this.associateZone(vin, zoneId);
    await this.dialogs.presentToast('Device location added successfully', 'success');
    if (zoneId) await this.refreshAlertSettings(vin);
  }

  /** Returns the id of the zone, if the server has created one. */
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

  /** Makes the alert server read the vehicle's settings again, so that it watches the new zone. */
  private async refreshAlertSettings(vin: string) {
    const request = post(serverUrl('Admin', '/api/alerts/config'), { vin, method: 'alertconfigCache' });
    const response = await firstValueFrom(this.server.loadText(request));
    if (response !== 'Done') return;
    // Wait for the message about the location to close, or this one would replace it right away.
    void this.dialogs.toastDismissed.then(() => this.dialogs.presentToast('Alerts are enabled', 'success'));
  }

  /**
   * Returns the server's current values with the user's changes. While the form was open, the vehicle may have reported
   * new readings, or another user may have changed it.
   */
  private async mergeWithServer(formValue: VehicleFormValue, editedRow: VehicleRow) {
    const rows = await firstValueFrom(
      this.server.loadList<VehicleRow>(this.config.buildVehiclesRequest(this.session.user())),
    );
    if (!rows) throw new VehicleSetupError(noResponseText);
    const currentRow = rows.find(({ vin }) => vin === editedRow.vin);
    if (!currentRow) throw new VehicleSetupError('The vehicle is no longer in the list.');
    // The form only shows the part of the address before its first "|". Keep the rest if the user hasn't changed it.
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
