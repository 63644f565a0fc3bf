import { Component, inject, input } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions, removalOptions } from '@app/blocks/server-actions';
import { Questions } from '@app/blocks/questions';
import { parseDateTime, toSortableDate } from '@app/services/dates';
import { Dialogs } from '@app/services/dialogs';
import { OrDashPipe } from '@app/services/missing-values';
import { ServerResource } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import { post, remove } from '@app/services/server/request';
import { Trip } from './trip';

/**
 * Options for both ending and deleting a trip. Either way, the trip disappears from the list that the user is looking
 * at.
 */
const tripActionOptions = {
  ...removalOptions,
  refusalMessages: 'Contact support team',
  showMessageAs: 'toast',
} as const;

/** Card for a single trip, with buttons to end or delete it. */
@Component({
  selector: 'app-trip-card',
  host: { class: 'panel' },
  imports: [DistancePipe, IonButton, OrDashPipe],
  template: `
    <dl>
      <div>
        <dt>Start</dt>
        <dd>{{ toSortableDate(trip().tripStartTime) || '–' }}</dd>
      </div>
      <div>
        <dt>End</dt>
        <dd>{{ toSortableDate(trip().tripEndTime) || '–' }}</dd>
      </div>
      <div>
        <dt>Running</dt>
        <dd>{{ trip().running | orDash }}</dd>
      </div>
      <div>
        <dt>Idle</dt>
        <dd>{{ trip().Idle | orDash }}</dd>
      </div>
      <div>
        <dt>Distance</dt>
        <dd>{{ trip().odometer | distance }}</dd>
      </div>
    </dl>
    <div class="actions">
      @if (isActive()) {
        <ion-button size="small" fill="outline" (click)="endTrip()">End trip</ion-button>
      }
      <ion-button class="destructive" size="small" fill="outline" (click)="deleteTrip()">Delete</ion-button>
    </div>
  `,
  styleUrl: './trip-card.component.css',
})
export class TripCardComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly questions = inject(Questions);

  readonly trip = input.required<Trip>();
  /** The list that this trip belongs to. We reload it after ending or deleting the trip. */
  readonly trips = input.required<ServerResource<readonly Trip[]>>();
  /**
   * Whether the trip can be ended. This depends on the list it's in, because the trip's own `status` may be missing or
   * out of date.
   */
  readonly isActive = input.required<boolean>();

  protected readonly toSortableDate = toSortableDate;

  protected async endTrip() {
    const trip = await this.confirmAndReloadTrip({ message: 'want Inactive the trip' });
    if (!trip) return;
    const { vin, tripStartTime, Idle, running, status, odometer, id } = trip;
    const end = calculateEnd(trip, this.fleet.getVehicleTime(vin));
    const endedTrip = {
      vin,
      tripStarttime: tripStartTime,
      tripEndtime: formatEndTime(end),
      idle: Idle,
      running,
      status,
      odometer,
      id,
    };
    const isEnded = await this.serverActions.submit(post('/report/update/tripsummary', endedTrip), {
      ...tripActionOptions,
      successResponse: { 'Updated Successfully': 'Trip Inactived successfully..!' },
    });
    if (isEnded) this.trips().reload();
  }

  protected async deleteTrip() {
    const trip = await this.confirmAndReloadTrip({ message: 'want Delete the trip', isDestructive: true });
    if (!trip) return;
    const isDeleted = await this.serverActions.submit(remove('/report/delete/tripsummary', { id: trip.id }), {
      ...tripActionOptions,
      successResponse: { 'Deleted Successfully': 'Trip has deleted successfully..!' },
    });
    if (isDeleted) this.trips().reload();
  }

  /**
   * Asks for confirmation, then makes sure that the list is up to date and returns the trip from it, because another
   * user may have changed the trip. Returns `undefined` if the user cancels, the refresh fails or the trip is no longer
   * in the list.
   */
  private async confirmAndReloadTrip(question: { message: string; isDestructive?: boolean }) {
    const { id } = this.trip();
    const trips = this.trips();
    const isConfirmed = await this.questions.ask({ header: 'Are you sure?', ...question });
    if (!isConfirmed) return undefined;
    const isFresh = await this.serverActions.ensureFresh(trips);
    if (!isFresh) return undefined;
    const currentTrip = trips.value().find(trip => trip.id === id);
    if (!currentTrip) void this.dialogs.presentToast('The trip is no longer in the list.', 'error');
    return currentTrip;
  }
}

/**
 * Returns the end time to save if the user ends a trip `now`. A planned end takes precedence if it has already passed.
 */
function calculateEnd({ tripStartTime, tripEndTime }: Trip, now: Date) {
  const start = parseDateTime(tripStartTime);
  const plannedEnd = parseDateTime(tripEndTime);
  // If no end was planned, servers may send any text as the end time.
  const isEndPlanned = plannedEnd > start;
  const isPlannedEndOver = isEndPlanned && plannedEnd < now;
  if (isPlannedEndOver) return plannedEnd;
  // The start may be in the future, either because the trip was planned ahead or because the clocks involved aren't in
  // sync.
  return now < start ? start : now;
}

/** Formats an end time the way the server stores it: without leading zeros, e.g. "5/3/2026 9:5:0". */
const formatEndTime = (end: Date) =>
  `${end.getDate()}/${end.getMonth() + 1}/${end.getFullYear()} ${end.getHours()}:${end.getMinutes()}:${end.getSeconds()}`;
