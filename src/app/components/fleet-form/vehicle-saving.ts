import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs, silence } from '@app/services/dialogs';
import { parseJson } from '@app/services/json';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { Preferences } from '@app/services/server/preferences';
import { get, onServer, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { AddingProgress } from './adding-progress';
import { DeviceRegistration } from './device-registration';
import { FleetWay } from './fleet-way';
import { Refusal } from './refusal';
import { noOperator, refrigerator, type VehicleEntry } from './vehicle-entry';
import { locationRecord, newVehicleRecord, vehicleUpdate } from './vehicle-records';

/** What belongs to a vehicle beside its own fields. */
interface Surroundings {
  /** All fleet managers of the company. */
  managers: string[];
  /** The zone around the asset's location. */
  zone?: string;
}

const mostDraws = 100;

/**
 * Saves the vehicle of one form. Adding one takes many requests, and any of them can fail. What the server has
 * accepted stays there, so another attempt goes on from that point.
 */
@Injectable()
export class VehicleSaving {
  private readonly device = inject(DeviceRegistration);
  private readonly dialogs = inject(Dialogs);
  private readonly preferences = inject(Preferences);
  private readonly progress = inject(AddingProgress);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly snapshot = inject(FleetSnapshot);
  private readonly way = inject(FleetWay);

  /** The new vehicle, as soon as it exists with its device; what is left then may still fail. */
  readonly addedVin = signal<string | undefined>(undefined);
  /** The VIN under which a vehicle was sent, as long as nobody knows whether it arrived. */
  private sentVin?: string;

  /** Tells whether all is saved; the user has seen the outcome by then. */
  async save(entry: VehicleEntry, surroundings: Surroundings, editedVin?: string) {
    const vehicle = entry.operator === noOperator ? { ...entry, operator: this.way.noOperator } : entry;
    try {
      const isCooled = vehicle.vehicleType === refrigerator;
      if (isCooled && !(vehicle.location && vehicle.address)) {
        throw new Refusal('Please enter assert location and address');
      }
      if (editedVin) {
        await this.update(vehicle, editedVin, surroundings);
        return true;
      }
      this.progress.begin();
      const addedVin = this.addedVin() ?? (await this.findSent());
      const vin = addedVin ?? (await this.add(vehicle, surroundings));
      this.addedVin.set(vin);
      if (addedVin) await this.update(vehicle, vin, surroundings);
      if (isCooled) await this.addLocation(vehicle, vin, surroundings);
      this.progress.reach(1, 'Form submited succesfully', 5000);
      return true;
    } catch (error) {
      this.progress.stop();
      if (!(error instanceof Refusal)) throw error;
      await this.dialogs.presentToast(error.message, 'refusal');
      return false;
    }
  }

  private async add(vehicle: VehicleEntry, { managers }: Surroundings) {
    await this.device.register(vehicle);
    const vin = await this.freeVin();
    this.sentVin = vin;
    const record = newVehicleRecord(vehicle, vin, this.session.user(), managers);
    const answer = await firstValueFrom(this.server.text(post('/site/add/vehicle', record)));
    const isAdded = answer === 'persisted' || (answer === null && (await this.findSent()));
    if (answer !== null) this.sentVin = undefined;
    if (!isAdded) throw new Refusal(' Vehicle not added, Please check the details ');
    this.snapshot.renew();
    await this.dialogs.presentToast(' Vehicle added successfully!', 'success');
    return vin;
  }

  /** Draws company ids with a number behind them until one is free. */
  private async freeVin() {
    for (let draw = 0; draw < mostDraws; draw++) {
      const size = Number(parseJson(await firstValueFrom(this.preferences.text('vinGenerationValue'))));
      if (!(size >= 1)) break;
      const vin = `${this.session.user().companyId}${Math.floor(Math.random() * size) + 100}`;
      const isTaken = await this.isTaken(vin);
      if (isTaken === undefined) break;
      if (!isTaken) return vin;
    }
    throw new Refusal('No free vehicle id was found. Please try again.');
  }

  /** Nothing when the server does not say. Its "available" means that a vehicle with this VIN is there. */
  private async isTaken(vin: string) {
    const answer = await firstValueFrom(this.server.text(get('/device/validate/vin', { vin })));
    return answer === 'available' ? true : answer === 'notavailable' ? false : undefined;
  }

  /** The vehicle may have arrived although the answer was lost. */
  private async findSent() {
    if (!this.sentVin) return undefined;
    const isThere = await this.isTaken(this.sentVin);
    // Sending it again now could make a second vehicle.
    if (isThere === undefined) throw new Refusal(silence);
    return isThere ? this.sentVin : undefined;
  }

  private async addLocation(vehicle: VehicleEntry, vin: string, { zone }: Surroundings) {
    const record = locationRecord(vehicle, vin, this.session.user(), zone);
    const added = await firstValueFrom(
      this.server.record<{ message?: string; geozone?: string; geoId?: number | string }>(
        post('/device/addassetlocation', record),
      ),
    );
    const failure = new Refusal('Device location update error');
    if (added?.message !== 'Success') throw failure;
    if (added.geozone === 'Success') {
      const association = { vin, geoIds: [String(added.geoId)], operation: 'association' };
      const answer = await firstValueFrom(this.server.text(post('/zone/geozone/vehicle/associate', association)));
      if (answer?.toLowerCase() !== 'success') throw failure;
      await this.refreshAlerts(vin);
    }
    await this.dialogs.presentToast('Device location added successfully', 'success');
  }

  private async refreshAlerts(vin: string) {
    const request = post(onServer('Admin', '/api/alerts/config'), { vin, method: 'alertconfigCache' });
    const answer = await firstValueFrom(this.server.text(request));
    if (answer === 'Done') await this.dialogs.presentToast('Alerts are enabled', 'success');
  }

  private async update(vehicle: VehicleEntry, vin: string, { managers }: Surroundings) {
    const request = post('/site/update/vehicleinfo', vehicleUpdate(vehicle, vin, managers));
    if ((await firstValueFrom(this.server.text(request))) !== 'U') throw new Refusal(' Vehicle not added !');
    this.snapshot.renew();
    await this.dialogs.presentToast(' Vehicle updated successfully!', 'success');
  }
}
