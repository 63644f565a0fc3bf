import { Component, computed, inject, input, signal } from '@angular/core';
import { phoneLayout } from '@app/services/phone/device';
import { Addresses } from '@app/services/server/addresses';
import { isSamePosition, LiveFleet } from '@app/services/live/live-fleet';
import { hasPosition, LiveRecord, noPositionText } from '@app/services/live/live-record';

/**
 * Shows a vehicle's address. If we don't know it yet, the user can look it up, and the result stays until the vehicle
 * moves.
 */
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
   * Phones treat a tap near a button as a tap on it, so we keep the label short there. With a wider button, taps in the
   * middle of the card would look up the address instead of opening the vehicle's actions.
   */
  protected readonly buttonLabel = phoneLayout.matches ? 'Address' : 'Show address';
  protected readonly hasPosition = hasPosition;
  protected readonly noPositionText = noPositionText;
  /** The vehicle's record at the time of the last successful address lookup, with the result as its `location`. */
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
