import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions } from '@app/blocks/server-actions';
import { formParts } from '@app/blocks/form/form-parts';
import { isoDate } from '@app/services/dates';
import { Session } from '@app/services/session/session';
import type { SharedVehicle } from '@app/services/session/login-response';
import { KnownTrip, buildKnownTripRequest, openKnownTrip } from '@app/services/session/shared-vehicle';
import { onNewDay } from '@app/services/today';

const fresh = () => ({ tripId: '', plateno: '', tripstartdate: isoDate() });

/** Form to find a shared trip by its details, for visitors whose link doesn't work. */
@Component({
  selector: 'app-live-track',
  imports: [formParts, IonButton],
  template: `
    <form ignoreUnsaved [formRoot]="trip">
      <app-input label="Trip id" autocapitalize="none" [formField]="trip.tripId" />
      <app-input label="Plate number" autocapitalize="characters" [formField]="trip.plateno" />
      <app-input label="Start date" type="date" [formField]="trip.tripstartdate" />
      <ion-button type="submit">Find the vehicle</ion-button>
    </form>
  `,
  styles: `
    form {
      display: grid;
      gap: 8px;
      text-align: start;
    }
  `,
})
export class liveTrackPage {
  private readonly serverActions = inject(ServerActions);
  private readonly router = inject(Router);
  private readonly session = inject(Session);

  private readonly draft = signal(fresh());
  protected readonly trip = form(
    this.draft,
    draft => {
      required(draft.tripId);
      required(draft.plateno);
      required(draft.tripstartdate);
    },
    { submission: { action: () => this.onSubmit() } },
  );

  constructor() {
    onNewDay(() => this.trip().dirty() || this.draft.set(fresh()));
  }

  private async onSubmit() {
    const { tripId: tripid, ...more } = this.draft();
    const knownTrip: KnownTrip = { tripid, ...more };
    const { accepted, value } = await this.serverActions.send<SharedVehicle>(buildKnownTripRequest(knownTrip), {
      successResponse: { isSuccess: vehicle => !!vehicle.vin, message: '' },
      refusalMessages: 'No vehicle found',
      showRefusalAs: 'toast',
      safeToRepeat: true,
    });
    if (accepted) await openKnownTrip(this.session, this.router, value!, knownTrip);
  }
}
