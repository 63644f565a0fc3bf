import { Component, computed, inject, input, signal } from '@angular/core';
import { phoneLayout } from '@app/services/phone/device';
import { Addresses } from '@app/services/server/addresses';
import { isSamePosition, LiveFleet } from '@app/services/live/live-fleet';
import { hasPosition, LiveRecord, noPositionText } from '@app/services/live/live-record';

/** The address where a vehicle is. It is looked up when somebody wants to know, and holds until the vehicle leaves. */
@Component({
  selector: 'app-vehicle-place',
  template: `
    @if (location(); as location) {
      <span [title]="location">{{ location }}</span>
    } @else if (!hasPosition(vehicle())) {
      <span>{{ noPlace }}</span>
    } @else {
      <button type="button" [disabled]="isAsking()" (click)="$event.stopPropagation(); find(vehicle())">
        {{ isAsking() ? 'Looking up …' : offer }}
      </button>
    }
  `,
  styles: `
    button {
      padding: 0;
      border: 0;
      background: none;
      color: inherit;
      font: inherit;
      text-decoration: underline;
      text-decoration-color: var(--line-strong);
      text-underline-offset: 3px;
      cursor: pointer;
    }

    button:hover {
      color: var(--accent);
    }
  `,
})
export class VehiclePlaceComponent {
  private readonly addresses = inject(Addresses);
  private readonly fleet = inject(LiveFleet);

  readonly vehicle = input.required<LiveRecord>();

  /** Phones take a tap beside a button for one on it: the middle of a card must stay free. */
  protected readonly offer = phoneLayout.matches ? 'Address' : 'Show address';
  protected readonly hasPosition = hasPosition;
  protected readonly noPlace = noPositionText;
  private readonly found = signal<LiveRecord | undefined>(undefined);
  protected readonly location = computed(() => {
    const [vehicle, found] = [this.vehicle(), this.found()];
    return (
      vehicle.location || (found?.vin === vehicle.vin && isSamePosition(found, vehicle) ? found.location : undefined)
    );
  });
  protected readonly isAsking = signal(false);

  protected async find(vehicle: LiveRecord) {
    this.isAsking.set(true);
    const location = await this.addresses.addressOrCoordinates(vehicle.latitude, vehicle.longitude);
    this.isAsking.set(false);
    if (!location) return;
    this.found.set({ ...vehicle, location });
    this.fleet.setAddress(vehicle, location);
  }
}
