import { inject, Injectable, OnDestroy, signal } from '@angular/core';
import { firstValueFrom, Observable } from 'rxjs';
import { readReply } from '@app/blocks/answers';
import { AjaxService } from '@app/services/server/ajax.service';
import { CommonService } from '@app/services/common.service';
import { Preferences } from '@app/services/server/preferences';
import { Session } from '@app/services/session/session';
import { WebsocketService } from '@app/services/live/websocket.service';
import { environment } from '@env/environment';
import { refrigerator, type VehicleEntry } from './vehicle-entry';
import { assetLocation, assignment, newVehicleRecord, vehicleUpdate } from './vehicle-records';

/** Ends the saving; the text tells the user why. */
export class Refusal extends Error {}

export type DeviceDetails = Pick<VehicleEntry, 'serialNo' | 'manufacture' | 'model' | 'provider'>;

export interface Progress {
  value: number;
  text: string;
}

/** What belongs to a vehicle beside its own fields. */
export interface Surroundings {
  /** All fleet managers of the company. */
  managers: string[];
  /** The zone around the asset's location, where one was picked on the map. */
  zone?: string;
}

export const inUse = 'Imei already exists';
const support = "Your request wasn't solved, Kindly contact support team";
const mostDraws = 100;

/**
 * Saves the vehicle of one form. Adding one takes many requests, and any of them can fail. What the server has
 * accepted stays there, so another attempt goes on from that point.
 */
@Injectable()
export class VehicleSaving implements OnDestroy {
  private readonly ajax = inject(AjaxService);
  private readonly common = inject(CommonService);
  private readonly preferences = inject(Preferences);
  private readonly session = inject(Session);
  private readonly websocket = inject(WebsocketService);

  /** How far a new vehicle has come; nothing while none is being added. */
  readonly progress = signal<Progress | undefined>(undefined);
  /** The new vehicle, as soon as it exists with its device; what is left then may still fail. */
  readonly addedVin = signal<string | undefined>(undefined);
  private reached: Progress = { value: 0.25, text: 'Checking inventory' };
  private steps: ReturnType<typeof setTimeout>[] = [];

  /** The last device whose check was good. */
  private checked?: { imei: string; isInStock: boolean };
  private assignedImei?: string;
  /** The VIN under which a vehicle was sent, as long as nobody knows whether it arrived. */
  private sentVin?: string;

  /** Tells whether all is saved; the user has seen the outcome by then. */
  async fleetSubmition(vehicle: VehicleEntry, surroundings: Surroundings, editedVin?: string) {
    try {
      const isCooled = vehicle.vehicleType === refrigerator;
      if (isCooled && !(vehicle.assertLocation && vehicle.assertAddress)) {
        throw new Refusal('Please enter assert location and address');
      }
      if (editedVin) {
        await this.update(vehicle, editedVin, surroundings);
        return true;
      }
      this.progress.set(this.reached);
      const addedVin = this.addedVin() ?? (await this.findSent());
      const vin = addedVin ?? (await this.add(vehicle, surroundings));
      this.addedVin.set(vin);
      if (addedVin) await this.update(vehicle, vin, surroundings);
      if (isCooled) await this.addLocation(vehicle, vin, surroundings);
      this.reach({ value: 1, text: 'Form submited succesfully' }, 5000);
      return true;
    } catch (error) {
      this.stopBar();
      this.progress.set(undefined);
      if (!(error instanceof Refusal)) throw error;
      await this.common.presentToast(error.message);
      return false;
    }
  }

  ngOnDestroy() {
    this.stopBar();
  }

  private async add(vehicle: VehicleEntry, { managers }: Surroundings) {
    if (this.assignedImei !== vehicle.imei) {
      let device = vehicle;
      if (this.checked?.imei !== vehicle.imei) device = { ...device, ...(await this.availableImei(vehicle.imei)) };
      if (!this.checked?.isInStock) device = { ...device, ...(await this.addTheImei(device)) };
      await this.assign(device);
    }
    const vin = await this.generateVin();
    await this.vehicleDetails(vehicle, vin, managers);
    return vin;
  }

  /** Checks that the device can be used, and tells what the inventory knows of it; nothing when it is not there. */
  async availableImei(imei: string): Promise<Partial<DeviceDetails> | undefined> {
    const answer = await valueOf<Record<string, string>>(this.post('/device/validate/imei', { imeiNo: imei }));
    if (answer?.['message'] === 'Imei Already Available') throw new Refusal(inUse);
    const isInStock = answer?.['message'] === 'Imei Available';
    if (!isInStock && answer?.['message'] !== 'Imei Not Available') throw new Refusal(support);
    this.checked = { imei, isInStock };
    return isInStock
      ? filled({
          serialNo: answer['simcardNo'],
          manufacture: answer['deviceManufacturer'],
          model: answer['deviceModel'],
          provider: answer['provider'],
        })
      : undefined;
  }

  private async addTheImei(device: VehicleEntry) {
    const { imei } = device;
    if (imei.length !== 15) throw new Refusal('Please enter 15 digit imei number');
    // Whatever comes of this, only a new check can tell where the device is.
    this.checked = undefined;
    const answer = await valueOf<Record<string, string>>(
      this.ajax.ajaxPostWithBody(`${environment.serverUrl.web}/device/branch/inventory`, {
        imei,
        imeiNo: imei,
        manufactureName: device.manufacture,
        modelName: device.model,
        providerName: device.provider,
        simNo: device.serialNo,
        dealerId: '3',
      }),
    );
    if (!answer || answer['result'] === 'error') {
      throw new Refusal("your request wasn't solved, Kindly Contact support team");
    }
    if (answer['result'] !== 'persisted successfully') {
      if (answer['imeiNo'] === 'exists') throw new Refusal('Imei number already exists');
      throw new Refusal(answer['simCardNo'] === 'exists' ? 'Sim number already exists' : 'Please check the sim number');
    }
    this.checked = { imei, isInStock: true };
    this.reach({ value: 0.6, text: 'Plate number added successfully' }, 2000);
    return this.getImeiDetails(imei);
  }

  private async getImeiDetails(imeiNo: string): Promise<Partial<DeviceDetails>> {
    const answer = await valueOf<Record<string, string>>(
      this.ajax.ajaxPostWithBody(`${environment.serverUrl.web}/device/getimeiDetails`, { imeiNo }),
    );
    return filled({
      serialNo: answer?.['simCardNo'],
      manufacture: answer?.['manufacturerName'],
      model: answer?.['modelName'],
      provider: answer?.['provider'],
    });
  }

  private async assign(device: VehicleEntry) {
    const answer = await valueOf<{ devicestatus?: string }>(
      this.ajax.ajaxPostWithBody(`${environment.serverUrl.web}/simcard/assignimei`, [assignment(device, this.owner())]),
    );
    if (answer?.devicestatus !== 'persisted') throw new Refusal('There was a problem to assign imei');
    this.assignedImei = device.imei;
    this.reach({ value: 0.85, text: 'Sim added successfully' }, 4000);
    await this.common.presentToast('Your imei assign successfully');
  }

  /** Draws company ids with a number behind them until one is free. */
  private async generateVin() {
    for (let draw = 0; draw < mostDraws; draw++) {
      const size = Number(await firstValueFrom(this.preferences.read('vinGenerationValue')));
      if (!(size >= 1)) break;
      const vin = `${this.owner().corpId}${Math.floor(Math.random() * size) + 100}`;
      const isTaken = await this.isTaken(vin);
      if (isTaken === undefined) break;
      if (!isTaken) return vin;
    }
    throw new Refusal('No free vehicle id was found. Please try again.');
  }

  /** Nothing when the server does not say. Its "available" means that a vehicle with this VIN is there. */
  private async isTaken(vin: string) {
    const url = `${environment.serverUrl.web}/device/validate/vin?vin=${encodeURIComponent(vin)}`;
    const answer = await firstValueFrom(this.ajax.ajaxGetWithString(url));
    return answer === 'available' ? true : answer === 'notavailable' ? false : undefined;
  }

  private async vehicleDetails(vehicle: VehicleEntry, vin: string, managers: string[]) {
    this.sentVin = vin;
    const record = newVehicleRecord(vehicle, vin, this.owner(), managers);
    const answer = await firstValueFrom(this.post('/site/add/vehicle', record));
    const isAdded = answer === 'persisted' || (answer === null && (await this.findSent()));
    if (answer !== null) this.sentVin = undefined;
    if (!isAdded) throw new Refusal(' Vehicle not added, Please check the details ');
    this.dashboardData();
    await this.common.presentToast(' Vehicle added successfully!');
  }

  /** The vehicle may have arrived although the answer was lost. */
  private async findSent() {
    if (!this.sentVin) return undefined;
    const isThere = await this.isTaken(this.sentVin);
    // Sending it again now could make a second vehicle.
    if (isThere === undefined) throw new Refusal('The server did not answer. Please try again.');
    return isThere ? this.sentVin : undefined;
  }

  private async addLocation(vehicle: VehicleEntry, vin: string, { zone }: Surroundings) {
    const { corpId, userName } = this.owner();
    const answer = await valueOf<{ message?: string; geozone?: string; geoId?: number | string }>(
      this.ajax.ajaxPostWithBody(`${environment.serverUrl.web}/device/addassetlocation`, {
        location: assetLocation(vehicle),
        vin,
        area: 'Preferred',
        latlng: zone,
        shape: 'Circle',
        zone: vehicle.plateNo,
        userId: userName,
        companyId: corpId,
        branchId: corpId,
        operation: 'association',
      }),
    );
    const failure = new Refusal('Device location update error');
    if (answer?.message !== 'Success') throw failure;
    if (answer.geozone === 'Success') {
      const association = { vin, geoIds: [String(answer.geoId)], operation: 'association' };
      const associated = await firstValueFrom(this.post('/zone/geozone/vehicle/associate', association));
      if (associated === null) throw failure;
      await this.refreshAlerts(vin);
    }
    await this.common.presentToast('Device location added successfully');
  }

  private async refreshAlerts(vin: string) {
    const url = `${environment.serverUrl.Admin}/api/alerts/config`;
    const answer = await firstValueFrom(this.ajax.ajaxPostWithString(url, { vin, method: 'alertconfigCache' }));
    if (answer === 'Done') await this.common.presentToast('Alerts are enabled');
  }

  private async update(vehicle: VehicleEntry, vin: string, { managers }: Surroundings) {
    const url = `${environment.serverUrl.web}/site/update/vehicleinfo`;
    const record = JSON.stringify(vehicleUpdate(vehicle, vin, managers));
    const answer = await firstValueFrom(this.ajax.ajaxPostWithErrorBody(url, record));
    if (answer !== 'U') throw new Refusal(' Vehicle not added !');
    this.dashboardData();
    await this.common.presentToast(' Vehicle updated successfully!');
  }

  /** Asks for the whole fleet anew, so that every screen shows the vehicle. */
  private dashboardData() {
    const request = this.session.data('dashboardWebSocketData');
    if (request) this.websocket.reSendRequest(request);
  }

  /** The bar follows a little later than the requests, so that each text can be read. */
  private reach(step: Progress, after: number) {
    const show = () => {
      this.reached = step;
      this.progress.set(step);
    };
    this.steps.push(setTimeout(show, after));
  }

  private stopBar() {
    this.steps.splice(0).forEach(clearTimeout);
  }

  private post(path: string, body: object) {
    return this.ajax.ajaxPostWithString(environment.serverUrl.web + path, body);
  }

  private owner() {
    return { corpId: this.session.text('corpId') ?? '', userName: this.session.text('userName') ?? '' };
  }
}

/** What was answered, decoded; some answers are JSON texts inside JSON. */
async function valueOf<T>(request: Observable<unknown>) {
  const reply = readReply(await firstValueFrom(request));
  return reply.answered ? (reply.value as T) : undefined;
}

/** Leaves out what the server does not know, so that it replaces nothing. */
const filled = (details: { [K in keyof DeviceDetails]: string | undefined }): Partial<DeviceDetails> =>
  Object.fromEntries(Object.entries(details).flatMap(([key, value]) => (value ? [[key, String(value)]] : [])));
