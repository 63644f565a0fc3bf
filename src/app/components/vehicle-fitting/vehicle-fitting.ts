import { inject, Injectable } from '@angular/core';
import { pattern, SchemaPath } from '@angular/forms/signals';
import { firstValueFrom } from 'rxjs';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { choicesByKeyResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Progress } from '@app/services/progress';
import type { assignment, newVehicleRecord } from './new-vehicle';

/** Ends the steps that bring a vehicle into service; the text tells the user why. */
export class Refusal extends Error {}

/** Stands among the fleet managers for nobody. */
export const noManager = 'NoFleet';

/** The names of a company's fleet managers. */
export const fleetManagers = (company: () => string) =>
  choicesByKeyResource(() => get('/user/fleetmanager', { companyId: company(), branchId: company() }), 'fleetManager');

/** A rule for the name of somebody new: servers are sent a vehicle's managers with commas between them. */
export const noCommas = (name: SchemaPath<string>, when = () => true) =>
  pattern(name, /^[^,]*$/, { when, message: 'Please leave out commas: this will also be a user name' });

const mostDraws = 100;
const usualCount = 900;

/**
 * Draws the company's id with a number from 100 on behind it until nobody has that VIN. Nothing when none was found, or
 * when the server does not say.
 */
export async function freeVin(
  companyId: string,
  isTaken: (vin: string) => Promise<boolean | undefined>,
  countNumbers?: () => Promise<number>,
) {
  for (let draw = 0; draw < mostDraws; draw++) {
    const count = (await countNumbers?.()) || usualCount;
    const vin = `${companyId}${100 + Math.floor(Math.random() * count)}`;
    const taken = await isTaken(vin);
    if (taken === undefined) return undefined;
    if (!taken) return vin;
  }
  return undefined;
}

export const noFreeVin = 'No free vehicle id was found. Please try again.';

/**
 * Gives a device to its company, and then its vehicle to the fleet. A new vehicle gets the device that was assigned last,
 * which may be a colleague's by another attempt. So each one assigns, unless the vehicle has arrived.
 */
@Injectable()
export class VehicleFitting {
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);
  private readonly progress = inject(Progress);

  /** By company and device, the VIN of the vehicle of which nobody knows whether it arrived. */
  private readonly sentVins = new Map<string, string>();

  /** Takes the steps until one is refused, and then tells the user why. */
  async attempt<T>(steps: () => Promise<T>) {
    try {
      return await this.progress.track(steps());
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      await this.dialogs.presentToast(error.message, 'refusal');
      return undefined;
    }
  }

  async assign(device: ReturnType<typeof assignment>, refused: string, silent = refused) {
    const request = post('/simcard/assignimei', [device]);
    const answer = await firstValueFrom(
      this.server.record<{ devicestatus?: string; message?: string }>(request, ['devicestatus', 'message']),
    );
    if (answer?.devicestatus !== 'persisted') throw new Refusal(answer ? refused : silent);
  }

  /** Hands back the server's word; nothing when it did not answer. */
  async add(vehicle: ReturnType<typeof newVehicleRecord>, imei: string) {
    const device = nameOf(vehicle.companyID, imei);
    this.sentVins.set(device, vehicle.vin);
    const reply = await firstValueFrom(this.server.reply(post('/site/add/vehicle', vehicle)));
    if (!reply.answered) return undefined;
    this.sentVins.delete(device);
    return reply.text;
  }

  /** The VIN of the device's vehicle, where that arrived although the answer was lost. */
  async arrivedVin(companyId: string, imei: string) {
    const vin = this.sentVins.get(nameOf(companyId, imei));
    if (!vin) return undefined;
    const isThere = await this.isTaken(vin);
    // Sending it again now could make a second vehicle.
    if (isThere === undefined) throw new Refusal(noResponseText);
    return isThere ? vin : undefined;
  }

  /** Nothing when the server does not say. Its "available" means that a vehicle with this VIN is there. */
  async isTaken(vin: string) {
    const answer = await firstValueFrom(this.server.text(get('/device/validate/vin', { vin })));
    return answer === 'available' ? true : answer === 'notavailable' ? false : undefined;
  }
}

const nameOf = (companyId: string, imei: string) => `${companyId} ${imei}`;
