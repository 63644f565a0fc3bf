import { computed, inject, Injectable } from '@angular/core';
import { LiveFleet } from './live-fleet';
import { LiveRecord } from './live-record';
import { Session } from '../session/session';

/** The vehicle that the user has selected, which one screen passes to the next. */
@Injectable({ providedIn: 'root' })
export class SelectedVehicle {
  private readonly fleet = inject(LiveFleet);
  private readonly session = inject(Session);

  readonly vin = computed(() => this.session.getData('selectedVin')?.vin);
  /** A signal of its own, so that `record` only changes with the plate number, not with every live message. */
  private readonly plateNo = computed(() => this.fleet.getRecord(this.vin() ?? '')?.plateNo);
  /** The vehicle's state when it was selected, but with its current plate number. */
  readonly record = computed(() => {
    const selectedRecord = this.session.getData('selectedVin');
    const plateNo = this.plateNo();
    const hasNewPlateNo = selectedRecord && plateNo && plateNo !== selectedRecord.plateNo;
    return hasNewPlateNo ? { ...selectedRecord, plateNo } : selectedRecord;
  });
  /** The plate number, or a replacement for it, for sentences and headings. */
  readonly displayName = computed(() => this.record()?.plateNo || 'the vehicle');
  /** The vehicle's current state. */
  readonly liveRecord = computed(() => this.fleet.getRecord(this.vin() ?? '') ?? this.record());

  select(vehicle: LiveRecord | undefined) {
    if (vehicle) this.session.write('selectedVin', vehicle);
    else this.session.remove('selectedVin');
  }

  /** Shows a change that the server has accepted, without waiting for its next live message. */
  update(vin: string, change: Partial<LiveRecord>) {
    const selectedRecord = this.session.getData('selectedVin');
    if (selectedRecord?.vin === vin) this.select({ ...selectedRecord, ...change });
    this.fleet.updateVehicle(vin, change);
  }
}
