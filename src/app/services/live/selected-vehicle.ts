import { computed, inject, Injectable } from '@angular/core';
import { LiveFleet } from './live-fleet';
import { LiveRecord } from './live-record';
import { Session } from '../session/session';

/** The selected vehicle. Screens share it through the session. */
@Injectable({ providedIn: 'root' })
export class SelectedVehicle {
  private readonly fleet = inject(LiveFleet);
  private readonly session = inject(Session);

  readonly vin = computed(() => this.session.getData('selectedVin')?.vin);
  /** A separate signal, so that live messages only update `record` if they change the plate number. */
  private readonly plateNo = computed(() => this.fleet.getRecord(this.vin() ?? '')?.plateNo);
  /**
   * The vehicle's state when it was selected, plus any changes passed to `update` since then. The plate number is kept
   * up to date.
   */
  readonly record = computed(() => {
    const selectedRecord = this.session.getData('selectedVin');
    const plateNo = this.plateNo();
    const hasNewPlateNo = selectedRecord && plateNo && plateNo !== selectedRecord.plateNo;
    return hasNewPlateNo ? { ...selectedRecord, plateNo } : selectedRecord;
  });
  /** The plate number for page headings. Falls back to "the vehicle" if there is none. */
  readonly displayName = computed(() => this.record()?.plateNo || 'the vehicle');
  /** The vehicle's latest state. Falls back to `record` if the vehicle isn't in the live fleet. */
  readonly liveRecord = computed(() => this.fleet.getRecord(this.vin() ?? '') ?? this.record());

  select(vehicle: LiveRecord | undefined) {
    if (vehicle) this.session.write('selectedVin', vehicle);
    else this.session.remove('selectedVin');
  }

  /** Immediately shows a change that the server has accepted, instead of waiting for the next live message. */
  update(vin: string, change: Partial<LiveRecord>) {
    const selectedRecord = this.session.getData('selectedVin');
    if (selectedRecord?.vin === vin) this.select({ ...selectedRecord, ...change });
    this.fleet.updateVehicle(vin, change);
  }
}
