import { inject, Injectable } from '@angular/core';
import { pattern, SchemaPath } from '@angular/forms/signals';
import { firstValueFrom } from 'rxjs';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { choicesByKeyResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Progress } from '@app/services/progress';
import type { buildDeviceAssignment, buildVehicleRecord } from './new-vehicle';

/** Thrown to abort adding or editing a vehicle. The message tells the user why. */
export class VehicleSetupError extends Error {}

/** Entry in the server's list of fleet managers that stands for "no fleet manager". */
export const noManager = 'NoFleet';

export const fleetManagersResource = (getCompanyId: () => string) =>
  choicesByKeyResource(() => {
    const companyId = getCompanyId();
    return get('/user/fleetmanager', { companyId, branchId: companyId });
  }, 'fleetManager');

/**
 * Validates that a new user's name contains no commas, because a vehicle's managers are sent as a comma-separated list
 * of user names.
 */
export const mustNotContainCommas = (userName: SchemaPath<string>, when = () => true) =>
  pattern(userName, /^[^,]*$/, { when, message: 'Please leave out commas: this will also be a user name' });

const maxAttempts = 100;
/** Generated VINs end with a number of at least three digits. */
const firstVinNumber = 100;
/** Covers the numbers from 100 to 999. */
const defaultVinRangeSize = 900;

/**
 * Generates a VIN that isn't taken yet. Despite the name, generated VINs aren't chassis numbers: they consist of the
 * company's ID and a random number.
 *
 * `loadVinRangeSize` loads how many numbers there are to choose from, and is called before each attempt. `isTaken`
 * returns `undefined` if the server gives no clear answer. In that case, or if every VIN we try is taken, the result is
 * `undefined`.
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
 * Provides the steps for registering a vehicle: first assign its device to the company, then add the vehicle.
 *
 * The server gives a new vehicle the device that was last assigned to the company. Since another user may have assigned
 * one in the meantime, every retry has to start by assigning the device again, unless the vehicle has already been
 * added.
 */
@Injectable()
export class VehicleRegistration {
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);
  private readonly progress = inject(Progress);

  /** VINs of vehicles that the server may have added even though we got no usable response. Keyed by `getDeviceKey`. */
  private readonly unconfirmedVins = new Map<string, string>();

  /**
   * Runs the steps of adding or editing a vehicle. If one of them throws a `VehicleSetupError`, shows its message and
   * returns `undefined`.
   */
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
   * Returns the text of the server's response. If there is no usable response, returns `undefined` and remembers the
   * VIN for `findAddedVin`, because the vehicle may have been added anyway.
   */
  async addVehicle(vehicle: ReturnType<typeof buildVehicleRecord>, imei: string) {
    const deviceKey = getDeviceKey(vehicle.companyID, imei);
    this.unconfirmedVins.set(deviceKey, vehicle.vin);
    const reply = await firstValueFrom(this.server.send(post('/site/add/vehicle', vehicle)));
    if (!reply.isUsable) return undefined;
    this.unconfirmedVins.delete(deviceKey);
    return reply.text;
  }

  /**
   * Checks whether an earlier attempt added the device's vehicle even though we got no usable response. If so, returns
   * its VIN.
   */
  async findAddedVin(companyId: string, imei: string) {
    const vin = this.unconfirmedVins.get(getDeviceKey(companyId, imei));
    if (!vin) return undefined;
    const isAdded = await this.isVinTaken(vin);
    // If we can't tell whether the vehicle exists, stop here. Trying again could add it twice.
    if (isAdded === undefined) throw new VehicleSetupError(noResponseText);
    return isAdded ? vin : undefined;
  }

  /** Whether a vehicle already has this VIN, or `undefined` if the server gives no clear answer. */
  async isVinTaken(vin: string) {
    const response = await firstValueFrom(this.server.loadText(get('/device/validate/vin', { vin })));
    // Misleadingly, "available" means that a vehicle with this VIN exists.
    const isTaken = response === 'available';
    const isFree = response === 'notavailable';
    return isTaken || isFree ? isTaken : undefined;
  }
}

const getDeviceKey = (companyId: string, imei: string) => `${companyId} ${imei}`;
