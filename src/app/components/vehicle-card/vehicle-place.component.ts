import { Component, computed, inject, input, signal } from '@angular/core';
import { phoneLayout } from '@app/services/phone/device';
import { Addresses } from '@app/services/server/addresses';
import { isSamePosition, LiveFleet } from '@app/services/live/live-fleet';
import { hasPosition, LiveRecord, noPositionText } from '@app/services/live/live-record';

/** Address of a vehicle. The user loads it with a button, and it is shown until the vehicle moves. */
@Component({
  selector: 'app-vehicle-place',
  template: `
    @if (location(); as location) {
      <span [title]="location">{{ location }}</span>
    } @else if (!hasPosition(vehicle())) {
      <span>{{ noPositionText }}</span>
    } @else {
      <button type="button" [disabled]="isLoading()" (click)="$event.stopPropagation(); loadAddress(vehicle())">
        {{ isLoading() ? 'Looking up …' : buttonLabel }}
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

  /**
   * Short on phones, which count a tap near a button as a tap on it. A wide button would catch taps in the middle of
   * the card, which should open the vehicle.
   */
  protected readonly buttonLabel = phoneLayout.matches ? 'Address' : 'Show address';
  protected readonly hasPosition = hasPosition;
  protected readonly noPositionText = noPositionText;
  /** Record of the vehicle when its address was loaded, with the address as `location`. */
  private readonly lastLookup = signal<LiveRecord | undefined>(undefined);
  protected readonly location = computed(() => {
    const vehicle = this.vehicle();
    if (vehicle.location) return vehicle.location;
    const lastLookup = this.lastLookup();
    const hasNotMoved = lastLookup?.vin === vehicle.vin && isSamePosition(lastLookup, vehicle);
    return hasNotMoved ? lastLookup.location : undefined;
  });
  protected readonly isLoading = signal(false);

  protected async loadAddress(vehicle: LiveRecord) {
    this.isLoading.set(true);
    const location = await this.addresses.findAddressOrCoordinates(vehicle.latitude, vehicle.longitude);
    this.isLoading.set(false);
    if (!location) return;
    this.lastLookup.set({ ...vehicle, location });
    this.fleet.setAddress(vehicle, location);
  }
}
