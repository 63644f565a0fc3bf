import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { formParts } from '@app/blocks/form/form-parts';
import { toIsoDate } from '@app/services/dates';
import { Session } from '@app/services/session/session';
import type { SharedVehicle } from '@app/services/session/login-response';
import { KnownTrip, buildKnownTripRequest, openKnownTrip } from '@app/services/session/shared-vehicle';
import { onNewDay } from '@app/services/today';

const createEmptyTrip = () => ({ tripId: '', plateno: '', tripstartdate: toIsoDate() });

/** Form to look up a shared trip by its details, for visitors without a working link. */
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

  private readonly formValue = signal(createEmptyTrip());
  protected readonly trip = form(
    this.formValue,
    fields => {
      required(fields.tripId);
      required(fields.plateno);
      required(fields.tripstartdate);
    },
    { submission: { action: () => this.onSubmit() } },
  );

  constructor() {
    onNewDay(() => {
      // Update the start date, unless the user has already entered something.
      if (!this.trip().dirty()) this.formValue.set(createEmptyTrip());
    });
  }

  private async onSubmit() {
    const { tripId, plateno, tripstartdate } = this.formValue();
    const knownTrip: KnownTrip = { tripid: tripId, plateno, tripstartdate };
    const { accepted, value } = await this.serverActions.send<SharedVehicle>(buildKnownTripRequest(knownTrip), {
      successResponse: { isSuccess: vehicle => !!vehicle.vin, message: noMessage },
      refusalMessages: 'No vehicle found',
      showRefusalAs: 'toast',
      isIdempotent: true,
    });
    if (accepted) await openKnownTrip(this.session, this.router, value!, knownTrip);
  }
}
