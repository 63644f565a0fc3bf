import { Component, inject, input } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions, removalDefaults } from '@app/blocks/server-actions';
import { Questions } from '@app/blocks/questions';
import { parseDateTime, toSortableDate } from '@app/services/dates';
import { Dialogs } from '@app/services/dialogs';
import { OrDashPipe } from '@app/services/missing-values';
import { ServerResource } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import { post, remove } from '@app/services/server/request';
import { Trip } from './trip';

/** One trip, which can be ended or deleted. */
@Component({
  selector: 'app-trip-card',
  host: { class: 'panel' },
  imports: [DistancePipe, IonButton, OrDashPipe],
  template: `
    <dl>
      <div>
        <dt>Start</dt>
        <dd>{{ yearFirst(trip().tripStartTime) || '–' }}</dd>
      </div>
      <div>
        <dt>End</dt>
        <dd>{{ yearFirst(trip().tripEndTime) || '–' }}</dd>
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
      @if (goesOn()) {
        <ion-button size="small" fill="outline" (click)="end()">End trip</ion-button>
      }
      <ion-button class="removes" size="small" fill="outline" (click)="delete()">Delete</ion-button>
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
  /** The list that it stands in. */
  readonly among = input.required<ServerResource<readonly Trip[]>>();
  /** The list tells. Servers may leave out its status, or keep the one it began with. */
  readonly goesOn = input.required<boolean>();

  protected readonly yearFirst = toSortableDate;

  /**
   * Ends the trip now, unless it has a typed end that has passed. Servers may write something else for an unknown one. It
   * may have begun by another clock, or be yet to begin, and then ends as it begins.
   */
  protected async end() {
    const trip = await this.whenSure('want Inactive the trip');
    if (!trip) return;
    const { vin, tripStartTime, tripEndTime, Idle, running, status, odometer, id } = trip;
    const [begin, typed, now] = [parseDateTime(tripStartTime), parseDateTime(tripEndTime), this.fleet.now(vin)];
    const end = typed > begin && typed < now ? typed : now;
    const ended = {
      vin,
      tripStarttime: tripStartTime,
      tripEndtime: endText(end < begin ? begin : end),
      idle: Idle,
      running,
      status,
      odometer,
      id,
    };
    const isEnded = await this.serverActions.submit(post('/report/update/tripsummary', ended), {
      accepted: { 'Updated Successfully': 'Trip Inactived successfully..!' },
      refused: 'Contact support team',
      ...removalDefaults,
      showAs: 'toast',
    });
    if (isEnded) this.among().reload();
  }

  protected async delete() {
    const trip = await this.whenSure('want Delete the trip', true);
    if (!trip) return;
    const isDeleted = await this.serverActions.submit(remove('/report/delete/tripsummary', { id: trip.id }), {
      accepted: { 'Deleted Successfully': 'Trip has deleted successfully..!' },
      refused: 'Contact support team',
      ...removalDefaults,
      showAs: 'toast',
    });
    if (isDeleted) this.among().reload();
  }

  /** The trip as it is now. Somebody else may have ended or deleted it since the list came. */
  private async whenSure(message: string, removes = false) {
    const [{ id }, trips] = [this.trip(), this.among()];
    const isSure = await this.questions.ask({ header: 'Are you sure?', message, removes });
    if (!isSure || !(await this.serverActions.ensureFresh(trips))) return undefined;
    const present = trips.value().find(trip => trip.id === id);
    if (!present) void this.dialogs.presentToast('The trip is no longer in the list.', 'refusal');
    return present;
  }
}

/** Without leading zeros, as the server keeps the ends of trips. */
const endText = (end: Date) =>
  `${end.getDate()}/${end.getMonth() + 1}/${end.getFullYear()} ${end.getHours()}:${end.getMinutes()}:${end.getSeconds()}`;
