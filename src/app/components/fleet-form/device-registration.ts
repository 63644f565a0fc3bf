import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { isRecord } from '@app/services/server/response-meaning';
import { post, type Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { VehicleRegistration, VehicleSetupError } from '../vehicle-registration/vehicle-registration';
import { buildDeviceAssignment } from '../vehicle-registration/new-vehicle';
import { AddVehicleProgress } from './add-vehicle-progress';
import { FleetConfig } from './fleet-config';
import type { VehicleFormValue } from './vehicle-form-value';

type DeviceDetails = Pick<VehicleFormValue, 'simNumber' | 'manufacturer' | 'model' | 'provider'>;

interface DeviceCheck {
  isInInventory: boolean;
  /** Details stored in the inventory. Empty for a new device. */
  details: Partial<DeviceDetails>;
}

export const imeiLength = 15;
export const deviceInUseMessage = 'Imei already exists';

/** The server expects this dealer ID, no matter which company registers the device. */
const dealerIdOfAllCompanies = '3';

/** Checks a new vehicle's device, adds it to the inventory if necessary, and assigns it to the company. */
@Injectable()
export class DeviceRegistration {
  private readonly dialogs = inject(Dialogs);
  private readonly vehicleRegistration = inject(VehicleRegistration);
  private readonly progress = inject(AddVehicleProgress);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly config = inject(FleetConfig);

  /** The last device that passed the check, so that we don't check it again when the user saves the vehicle. */
  private checkedDevice?: { imei: string; isInInventory: boolean };

  /**
   * Looks up a device for a new vehicle. Throws if another vehicle already has it, or if the server's response is
   * missing or unclear.
   */
  async checkDevice(imei: string): Promise<DeviceCheck> {
    const response = await this.loadRecord(post('/device/validate/imei', { imeiNo: imei }));
    if (!response) throw new VehicleSetupError(noResponseText);
    const { message } = response;
    // "Already Available" means that a vehicle already has the device, while "Available" means that it's in the
    // inventory.
    const isInVehicle = message === 'Imei Already Available';
    const isInInventory = message === 'Imei Available';
    const isNewDevice = message === 'Imei Not Available';
    if (isInVehicle) throw new VehicleSetupError(deviceInUseMessage);
    if (!isInInventory && !isNewDevice) {
      throw new VehicleSetupError("Your request wasn't solved, Kindly contact support team");
    }
    this.checkedDevice = { imei, isInInventory };
    if (isNewDevice) return { isInInventory, details: {} };
    const details = omitMissingDetails({
      simNumber: response['simcardNo'],
      manufacturer: response['deviceManufacturer'],
      model: response['deviceModel'],
      provider: response['provider'],
    });
    return { isInInventory, details };
  }

  /** Adds the device to the inventory if necessary, and assigns it to the company. */
  async registerDevice(vehicle: VehicleFormValue) {
    const isChecked = this.checkedDevice?.imei === vehicle.imei;
    const check = isChecked ? undefined : await this.checkDevice(vehicle.imei);
    // Details from the inventory take precedence over those in the form.
    const device = { ...vehicle, ...check?.details };
    const isInInventory = this.checkedDevice?.isInInventory;
    const storedDetails = isInInventory ? undefined : await this.addToInventory(device);
    await this.assignToCompany({ ...device, ...storedDetails });
  }

  private async addToInventory({ imei, manufacturer, model, provider, simNumber }: VehicleFormValue) {
    if (imei.length !== imeiLength) throw new VehicleSetupError('Please enter 15 digit imei number');
    // If this request fails, we can't tell whether the device was added, so the next attempt has to check it again.
    this.checkedDevice = undefined;
    const request = post('/device/branch/inventory', {
      imei,
      imeiNo: this.config.sendsImeiTwice ? imei : '',
      manufactureName: manufacturer,
      modelName: model,
      providerName: provider,
      simNo: simNumber,
      dealerId: dealerIdOfAllCompanies,
    });
    const { value: response } = await firstValueFrom(this.server.send<Record<string, unknown>>(request));
    const error = findInventoryError(response);
    if (error) throw new VehicleSetupError(error);
    this.checkedDevice = { imei, isInInventory: true };
    this.progress.scheduleStep('deviceInInventory');
    return this.loadStoredDetails(imei);
  }

  /**
   * Loads the device details as stored in the inventory. Returns an empty object if there's no usable response, so the
   * details in the form are kept.
   */
  private async loadStoredDetails(imeiNo: string): Promise<Partial<DeviceDetails>> {
    const response = await this.loadRecord(post('/device/getimeiDetails', { imeiNo }));
    return omitMissingDetails({
      simNumber: response?.['simCardNo'],
      manufacturer: response?.['manufacturerName'],
      model: response?.['modelName'],
      provider: response?.['provider'],
    });
  }

  private async assignToCompany(device: VehicleFormValue) {
    await this.vehicleRegistration.assignDevice(
      buildDeviceAssignment(device, this.session.user()),
      'There was a problem to assign imei',
    );
    this.progress.scheduleStep('deviceAssigned');
    if (this.config.showsAssignmentMessage) await this.dialogs.presentToast('Your imei assign successfully', 'success');
  }

  private loadRecord(request: Request) {
    return firstValueFrom(
      this.server.loadRecord<Record<string, string | undefined>>(request, {
        anyOf: ['message', 'result', 'simCardNo', 'imeiNo'],
      }),
    );
  }
}

/** Returns an error message, or `undefined` if the device was added to the inventory. */
function findInventoryError(response: Record<string, unknown> | null | undefined) {
  if (response === undefined) return noResponseText;
  if (!isRecord(response) || response['result'] === 'error') {
    return "your request wasn't solved, Kindly Contact support team";
  }
  if (response['result'] === 'persisted successfully') return undefined;
  if (response['imeiNo'] === 'exists') return 'Imei number already exists';
  if (response['simCardNo'] === 'exists') return 'Sim number already exists';
  return 'Please check the sim number';
}

/** Leaves out details that the server doesn't know, so they don't overwrite those in the form. */
function omitMissingDetails(details: { [K in keyof DeviceDetails]: string | undefined }): Partial<DeviceDetails> {
  const knownDetails = Object.entries(details).filter(([, value]) => value);
  // The form needs strings, but servers may send numbers.
  return Object.fromEntries(knownDetails.map(([name, value]) => [name, String(value)]));
}
