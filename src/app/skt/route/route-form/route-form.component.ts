import { Component, inject, input } from '@angular/core';
import { hidden } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Marked, marked, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { filled } from '@app/services/known';
import { latest } from '@app/services/latest';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { companyOf, schoolOf } from '../../school';
import { Trip, TripKind } from '../trip';

/** Adds a trip, or edits one and names its route. */
@Component({
  selector: 'app-route-form',
  imports: [IonButton, recordParts],
  template: `
    @let entries = trip.entries;
    <app-record-form popup noun="trip" [record]="trip">
      @if (trip.edited()) {
        <app-input label="Route name" [formField]="entries.routeName" />
      }
      <app-field label="Trip">
        <select [formField]="entries.trip">
          <option value="PickUp">PickUp, to school</option>
          <option value="Drop">Drop, back home</option>
        </select>
      </app-field>
      <app-choice-field
        label="Vehicle"
        [choices]="plates"
        [after]="trip.edited() ? undefined : entries.trip"
        [formField]="entries.plateNo"
      />
      <app-input label="Trip name" [formField]="entries.tripName" />
      <app-input label="Start time" type="time" [formField]="entries.tripStarttime" />
      <app-input label="End time" type="time" [formField]="entries.tripEndtime" />
      <ion-button foot fill="outline" (click)="entries().reset(fresh())">Clear</ion-button>
    </app-record-form>
  `,
})
export class RouteFormComponent {
  private readonly server = inject(Server);
  private readonly user = inject(Session).user();

  readonly value = input<Marked<Trip>>();

  protected readonly fresh = () => ({
    routeName: '',
    trip: 'PickUp' as TripKind,
    plateNo: '',
    tripName: '',
    tripStarttime: '',
    tripEndtime: '',
  });
  protected readonly trip = recordForm({
    opened: () => marked(this.value()),
    fresh: this.fresh,
    keepsGaps: true,
    rules: ({ routeName }) => hidden(routeName, () => !marked(this.value())),
    missing: ({ routeName }) => !!marked(this.value()) && !routeName.trim() && 'Please Enter Route Name',
    missingBy: 'alert',
    request: ({ routeName, trip: name, plateNo, tripName, tripStarttime, tripEndtime }, edited) => {
      const entered = { plateNo, name, tripName: tripName.trim(), tripStarttime, tripEndtime };
      const { companyId, userId } = this.user;
      const school = schoolOf(this.user);
      return edited
        ? post(
            '/routetrip/updateroute',
            filled({
              tripId: edited.tripId,
              ...school,
              routeName: routeName.trim(),
              routetype: edited.routeName?.trim(),
              ...entered,
              lastUpdBy: userId,
            }),
          )
        : post('/routetrip/addroute', filled({ ...school, emailId: userId, ...entered, lastUpdBy: companyId }));
    },
    accepted: { 'Added Successfully': 'Added successfully', 'Updated Successfully': 'Updated succesfully' },
    by: 'toast',
  });

  /** Those that are free for such a trip; for its own kind, the edited trip's too. */
  protected readonly plates = latest(() => {
    const trip = this.trip.entries.trip().value();
    const edited = this.trip.edited();
    const plateno = edited?.trip === trip && String(edited.plateNo).trim() !== '-' ? edited.plateNo : '';
    const { companyId: compId, branchId } = companyOf(this.user);
    return this.server.names(get('/routetrip/getVehiclename', { trip, plateno, compId, branchId }), 'plateNo');
  }, []);
}
