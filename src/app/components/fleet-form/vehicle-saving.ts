import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { changedEntries } from '@app/blocks/form/changed-entries';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { kindOf } from '@app/services/live/vehicle-outlines';
import { looksLikeError } from '@app/services/server/response-meaning';
import { Preferences } from '@app/services/server/preferences';
import { serverUrl, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { freeVin, VehicleFitting, noFreeVin, Refusal } from '../vehicle-fitting/vehicle-fitting';
import { AddingProgress } from './adding-progress';
import { DeviceRegistration } from './device-registration';
import { FleetWay } from './fleet-way';
import { type FleetRow, isCooled, noOperator, readRow, type VehicleEntry } from './vehicle-entry';
import { addedVehicle, locationRecord, vehicleUpdate } from './vehicle-records';

/** What belongs to a vehicle beside its own fields. */
interface Surroundings {
  /** All fleet managers of the company. */
  managers: string[];
  /** The zone around the asset's location. */
  zone?: string;
}

interface AddedLocation {
  message?: string;
  geozone?: string;
  geoId?: number | string;
}

/** Saves the vehicle of one form. Adding one takes many requests, and any of them can fail. */
@Injectable()
export class VehicleSaving {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly device = inject(DeviceRegistration);
  private readonly dialogs = inject(Dialogs);
  private readonly fitting = inject(VehicleFitting);
  private readonly preferences = inject(Preferences);
  private readonly progress = inject(AddingProgress);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly snapshot = inject(FleetSnapshot);
  private readonly way = inject(FleetWay);

  /** The new vehicle, as soon as it exists with its device; what is left then may still fail. */
  readonly addedVin = signal<string | undefined>(undefined);

  /** The location that the server has, with its zone; another attempt has only that to associate. */
  private located?: { place: string; zone?: string };

  /** Tells whether all is saved; the user has seen the outcome by then. */
  async save(entry: VehicleEntry, surroundings: Surroundings, edited?: FleetRow) {
    const isSaved = await this.fitting.attempt(async () => {
      const hasPlace = isCooled(entry.vehicleType);
      if (hasPlace && !(entry.location && entry.address)) {
        throw new Refusal('Please enter assert location and address');
      }
      const present = edited ? await this.present(entry, edited) : entry;
      const vehicle = present.operator === noOperator ? { ...present, operator: this.way.noOperator } : present;
      if (edited) {
        await this.update(vehicle, edited.vin, surroundings);
        return true;
      }
      this.progress.begin();
      const addedVin = this.addedVin() ?? (await this.arrivedVin(vehicle));
      if (!addedVin) await this.device.register(vehicle);
      const vin = addedVin ?? (await this.add(vehicle, surroundings));
      this.addedVin.set(vin);
      if (addedVin) await this.update(vehicle, vin, surroundings);
      if (hasPlace) await this.addLocation(vehicle, vin, surroundings);
      this.progress.reach(1, 'Form submited succesfully', 5000);
      return true;
    });
    if (!isSaved) this.progress.stop();
    return !!isSaved;
  }

  private async add(vehicle: VehicleEntry, { managers }: Surroundings) {
    const user = this.session.user();
    const isTaken = (vin: string) => this.fitting.isTaken(vin);
    const vin = await freeVin(user.companyId, isTaken, () => this.countNumbers());
    if (!vin) throw new Refusal(noFreeVin);
    const answer = await this.fitting.add(addedVehicle(vehicle, vin, user, managers), vehicle.imei);
    const isAdded = answer === 'persisted' || (answer === undefined && (await this.arrivedVin(vehicle)));
    if (!isAdded)
      throw new Refusal(answer === undefined ? noResponseText : ' Vehicle not added, Please check the details ');
    this.snapshot.requestUpdate();
    await this.dialogs.presentToast(' Vehicle added successfully!', 'success');
    return vin;
  }

  private arrivedVin({ imei }: VehicleEntry) {
    return this.fitting.arrivedVin(this.session.user().companyId, imei);
  }

  /** How many numbers the company's vehicle ids are drawn from, where it has a setting for that. */
  private async countNumbers() {
    return Number(await firstValueFrom(this.preferences.text('vinGenerationValue')));
  }

  private async addLocation(vehicle: VehicleEntry, vin: string, { zone }: Surroundings) {
    const failure = new Refusal('Device location update error');
    const request = post('/device/addassetlocation', locationRecord(vehicle, vin, this.session.user(), zone));
    const place = JSON.stringify(request.body);
    if (this.located?.place !== place) {
      const added = await firstValueFrom(this.server.record<AddedLocation>(request, 'message'));
      const hasZone = added?.geozone === 'Success';
      if (added?.message !== 'Success' || (hasZone && !added.geoId)) throw failure;
      this.located = { place, zone: hasZone ? String(added.geoId) : undefined };
    }
    if (this.located.zone) {
      const association = { vin, geoIds: [this.located.zone], operation: 'association' };
      const associate = post('/zone/geozone/vehicle/associate', association);
      if (!(await firstValueFrom(this.server.parsed(associate, answer => !looksLikeError(answer))))) throw failure;
      await this.refreshAlerts(vin);
    }
    await this.dialogs.presentToast('Device location added successfully', 'success');
  }

  private async refreshAlerts(vin: string) {
    const request = post(serverUrl('Admin', '/api/alerts/config'), { vin, method: 'alertconfigCache' });
    const answer = await firstValueFrom(this.server.text(request));
    if (answer === 'Done') await this.dialogs.presentToast('Alerts are enabled', 'success');
  }

  /**
   * While the form was open, and the list before it, the vehicle has gone on, and others may have changed it. What nobody
   * has touched here goes back as the server has it now.
   */
  private async present(entry: VehicleEntry, edited: FleetRow) {
    const rows = await firstValueFrom(this.server.list<FleetRow>(this.way.vehicles(this.session.user())));
    if (!rows) throw new Refusal(noResponseText);
    const row = rows.find(({ vin }) => vin === edited.vin);
    if (!row) throw new Refusal('The vehicle is no longer in the list.');
    return { ...readRow({ ...row, submit: edited.submit }), ...changedEntries(entry, readRow(edited)) };
  }

  private async update(vehicle: VehicleEntry, vin: string, { managers }: Surroundings) {
    const request = post('/site/update/vehicleinfo', vehicleUpdate(vehicle, vin, managers));
    const answer = await firstValueFrom(this.server.text(request));
    // It may be changed without an answer too.
    this.snapshot.requestUpdate();
    if (answer !== 'U') throw new Refusal(answer === null ? noResponseText : ' Vehicle not updated !');
    this.selectedVehicle.update(vin, { plateNo: vehicle.plateNo, icon: kindOf(vehicle.vehicleType) });
    await this.dialogs.presentToast(' Vehicle updated successfully!', 'success');
  }
}
