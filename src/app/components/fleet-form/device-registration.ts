import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { isRecord } from '@app/services/server/response-meaning';
import { post, type Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { VehicleFitting, Refusal } from '../vehicle-fitting/vehicle-fitting';
import { assignment } from '../vehicle-fitting/new-vehicle';
import { AddingProgress } from './adding-progress';
import { FleetWay } from './fleet-way';
import type { VehicleEntry } from './vehicle-entry';

type DeviceDetails = Pick<VehicleEntry, 'simNumber' | 'manufacturer' | 'model' | 'provider'>;

export const inUse = 'Imei already exists';

/** Brings the tracking device of a new vehicle into the inventory and to the company. */
@Injectable()
export class DeviceRegistration {
  private readonly dialogs = inject(Dialogs);
  private readonly fitting = inject(VehicleFitting);
  private readonly progress = inject(AddingProgress);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly way = inject(FleetWay);

  /** The last device whose check was good. */
  private checked?: { imei: string; isInStock: boolean };

  /** Checks that the device can be used, and tells what the inventory knows of it; nothing when it is not there. */
  async check(imei: string): Promise<Partial<DeviceDetails> | undefined> {
    const answer = await this.ask(post('/device/validate/imei', { imeiNo: imei }));
    if (!answer) throw new Refusal(noResponseText);
    const { message } = answer;
    if (message === 'Imei Already Available') throw new Refusal(inUse);
    const isInStock = message === 'Imei Available';
    if (!isInStock && message !== 'Imei Not Available') {
      throw new Refusal("Your request wasn't solved, Kindly contact support team");
    }
    this.checked = { imei, isInStock };
    return isInStock
      ? filled({
          simNumber: answer['simcardNo'],
          manufacturer: answer['deviceManufacturer'],
          model: answer['deviceModel'],
          provider: answer['provider'],
        })
      : undefined;
  }

  async register(vehicle: VehicleEntry) {
    const { imei } = vehicle;
    let device = vehicle;
    if (this.checked?.imei !== imei) device = { ...device, ...(await this.check(imei)) };
    if (!this.checked?.isInStock) device = { ...device, ...(await this.addToInventory(device)) };
    await this.assign(device);
  }

  private async addToInventory({ imei, manufacturer, model, provider, simNumber }: VehicleEntry) {
    if (imei.length !== 15) throw new Refusal('Please enter 15 digit imei number');
    // Whatever comes of this, only a new check can tell where the device is.
    this.checked = undefined;
    const request = post('/device/branch/inventory', {
      imei,
      imeiNo: this.way.repeatsImei ? imei : '',
      manufactureName: manufacturer,
      modelName: model,
      providerName: provider,
      simNo: simNumber,
      dealerId: '3',
    });
    const { value: answer } = await firstValueFrom(this.server.reply<Record<string, unknown>>(request));
    if (answer === undefined) throw new Refusal(noResponseText);
    if (!isRecord(answer) || answer['result'] === 'error') {
      throw new Refusal("your request wasn't solved, Kindly Contact support team");
    }
    if (answer['result'] !== 'persisted successfully') {
      if (answer['imeiNo'] === 'exists') throw new Refusal('Imei number already exists');
      throw new Refusal(answer['simCardNo'] === 'exists' ? 'Sim number already exists' : 'Please check the sim number');
    }
    this.checked = { imei, isInStock: true };
    this.progress.reach(0.6, 'Plate number added successfully', 2000);
    return this.stored(imei);
  }

  /** What the inventory has made of the details; without an answer they stay as they were typed. */
  private async stored(imeiNo: string): Promise<Partial<DeviceDetails>> {
    const answer = await this.ask(post('/device/getimeiDetails', { imeiNo }));
    return filled({
      simNumber: answer?.['simCardNo'],
      manufacturer: answer?.['manufacturerName'],
      model: answer?.['modelName'],
      provider: answer?.['provider'],
    });
  }

  private async assign(device: VehicleEntry) {
    await this.fitting.assign(assignment(device, this.session.user()), 'There was a problem to assign imei');
    this.progress.reach(0.85, 'Sim added successfully', 4000);
    if (this.way.tellsAssignment) await this.dialogs.presentToast('Your imei assign successfully', 'success');
  }

  private ask(request: Request) {
    return firstValueFrom(
      this.server.record<Record<string, string | undefined>>(request, ['message', 'result', 'simCardNo', 'imeiNo']),
    );
  }
}

/** Leaves out what the server does not know, so that it replaces nothing. */
const filled = (details: { [K in keyof DeviceDetails]: string | undefined }): Partial<DeviceDetails> =>
  Object.fromEntries(Object.entries(details).flatMap(([key, value]) => (value ? [[key, String(value)]] : [])));
