import { inject, Injectable } from '@angular/core';
import { pattern, SchemaPath } from '@angular/forms/signals';
import { firstValueFrom } from 'rxjs';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { choicesByKeyResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Progress } from '@app/services/progress';
import type { buildDeviceAssignment, buildVehicleRecord } from './new-vehicle';

/** Ends the setup of a vehicle. The message tells the user the reason. */
export class VehicleSetupError extends Error {}

/** Placeholder in the list of fleet managers, for a vehicle without one. */
export const noManager = 'NoFleet';

export const fleetManagersResource = (getCompanyId: () => string) =>
  choicesByKeyResource(() => {
    const companyId = getCompanyId();
    return get('/user/fleetmanager', { companyId, branchId: companyId });
  }, 'fleetManager');

/**
 * Adds a rule to the field for a new user's name: no commas, because the managers of a vehicle are joined by commas.
 */
export const mustNotContainCommas = (userName: SchemaPath<string>, when = () => true) =>
  pattern(userName, /^[^,]*$/, { when, message: 'Please leave out commas: this will also be a user name' });

const maxAttempts = 100;
/** VINs end with a number of at least three digits. */
const firstVinNumber = 100;
/** By default, the numbers from 100 to 999 are used. */
const defaultVinRangeSize = 900;

/**
 * Generates a VIN that no vehicle has. In this app, a VIN is not the chassis number, but the company's id followed by a
 * random number. `loadVinRangeSize` loads how many numbers to choose from, again for each attempt. `isTaken` returns
 * `undefined` if the server has not responded clearly. Then the result is `undefined` too, as if no unused VIN was
 * found.
 */
export async function generateUnusedVin(
  companyId: string,
  isTaken: (vin: string) => Promise<boolean | undefined>,
  loadVinRangeSize?: () => Promise<number>,
) {
  for (let attempt = 0; attempt < maxAttempts; attempt++) {
    const rangeSize = (await loadVinRangeSize?.()) || defaultVinRangeSize;
    const vinNumber = firstVinNumber + Math.floor(Math.random() * rangeSize);
    const vin = `${companyId}${vinNumber}`;
    const isVinTaken = await isTaken(vin);
    const hasCheckFailed = isVinTaken === undefined;
    if (hasCheckFailed) return undefined;
    if (!isVinTaken) return vin;
  }
  return undefined;
}

export const noUnusedVinMessage = 'No free vehicle id was found. Please try again.';

/**
 * Assigns a device to a company, and then adds its vehicle. The server gives a new vehicle the device that was assigned
 * to the company last. Another user may have assigned one in the meantime, so each new attempt has to assign the device
 * again, unless the vehicle has been added.
 */
@Injectable()
export class VehicleRegistration {
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);
  private readonly progress = inject(Progress);

  /** VINs of vehicles that the server may have added even though we got no usable response. Keyed by `getDeviceKey`. */
  private readonly unconfirmedVins = new Map<string, string>();

  /** Runs the steps of a setup. If one of them ends the setup, shows its message and returns `undefined`. */
  async runSteps<T>(steps: () => Promise<T>) {
    try {
      return await this.progress.track(steps());
    } catch (error) {
      if (!(error instanceof VehicleSetupError)) throw error;
      await this.dialogs.presentToast(error.message, 'error');
      return undefined;
    }
  }

  async assignDevice(
    device: ReturnType<typeof buildDeviceAssignment>,
    refusalMessage: string,
    noResponseMessage = refusalMessage,
  ) {
    const request = post('/simcard/assignimei', [device]);
    const response = await firstValueFrom(
      this.server.loadRecord<{ devicestatus?: string; message?: string }>(request, {
        anyOf: ['devicestatus', 'message'],
      }),
    );
    if (!response) throw new VehicleSetupError(noResponseMessage);
    if (response.devicestatus !== 'persisted') throw new VehicleSetupError(refusalMessage);
  }

  /**
   * Returns the text of the response. Without a usable response, returns `undefined` and remembers the VIN for
   * `findAddedVin`, because the server may have added the vehicle.
   */
  async addVehicle(vehicle: ReturnType<typeof buildVehicleRecord>, imei: string) {
    const deviceKey = getDeviceKey(vehicle.companyID, imei);
    this.unconfirmedVins.set(deviceKey, vehicle.vin);
    const reply = await firstValueFrom(this.server.send(post('/site/add/vehicle', vehicle)));
    if (!reply.isUsable) return undefined;
    this.unconfirmedVins.delete(deviceKey);
    return reply.text;
  }

  /** Returns the VIN of the device's vehicle if the server has added it although the response was lost. */
  async findAddedVin(companyId: string, imei: string) {
    const vin = this.unconfirmedVins.get(getDeviceKey(companyId, imei));
    if (!vin) return undefined;
    const isAdded = await this.isVinTaken(vin);
    // Without a clear response, the vehicle may exist. Another attempt could then add it twice.
    if (isAdded === undefined) throw new VehicleSetupError(noResponseText);
    return isAdded ? vin : undefined;
  }

  /** Returns whether a vehicle has the VIN, or `undefined` without a clear response. */
  async isVinTaken(vin: string) {
    const response = await firstValueFrom(this.server.loadText(get('/device/validate/vin', { vin })));
    // In spite of the word, "available" means that the vehicle exists.
    const isTaken = response === 'available';
    const isFree = response === 'notavailable';
    return isTaken || isFree ? isTaken : undefined;
  }
}

const getDeviceKey = (companyId: string, imei: string) => `${companyId} ${imei}`;
