import { Component, inject, input } from '@angular/core';
import { hidden } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Editable, ifEditable, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { withoutEmptyValues } from '@app/services/missing-values';
import { serverResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { getCompanyIds, getSchoolIds } from '../../school';
import { Trip, TripKind } from '../trip';

/** The plate number of trips without a vehicle. */
const noVehicle = '-';

/** Form to add a trip, or to edit a trip and the name of its route. */
@Component({
  selector: 'app-route-form',
  imports: [IonButton, recordParts],
  template: `
    @let entries = trip.entries;
    <app-record-form popup noun="trip" [record]="trip">
      @if (trip.editedRecord()) {
        <app-input label="Route name" [formField]="entries.routeName" />
      }
      <app-field label="Trip">
        <select [formField]="entries.trip">
          <option value="PickUp">Pick-up (to school)</option>
          <option value="Drop">Drop (back home)</option>
        </select>
      </app-field>
      <app-choice-field
        label="Vehicle"
        [choices]="availablePlateNos"
        [dependsOn]="trip.editedRecord() ? undefined : entries.trip"
        [formField]="entries.plateNo"
      />
      <app-input label="Trip name" [formField]="entries.tripName" />
      <app-input label="Start time" type="time" [formField]="entries.tripStarttime" />
      <app-input label="End time" type="time" [formField]="entries.tripEndtime" />
      <ion-button foot fill="outline" (click)="entries().reset(buildDefaults())">Clear</ion-button>
    </app-record-form>
  `,
})
export class RouteFormComponent {
  private readonly server = inject(Server);
  private readonly user = inject(Session).user();

  readonly value = input<Editable<Trip>>();

  private readonly getEditedTrip = () => ifEditable(this.value());

  protected readonly buildDefaults = () => ({
    routeName: '',
    trip: 'PickUp' as TripKind,
    plateNo: '',
    tripName: '',
    tripStarttime: '',
    tripEndtime: '',
  });
  protected readonly trip = recordForm({
    record: this.getEditedTrip,
    defaults: this.buildDefaults,
    allowStoredGaps: true,
    rules: ({ routeName }) => hidden(routeName, () => !this.getEditedTrip()),
    validate: ({ routeName }) => {
      const isRouteNameMissing = !!this.getEditedTrip() && !routeName.trim();
      return isRouteNameMissing && 'Please Enter Route Name';
    },
    showProblemAs: 'alert',
    request: ({ routeName, trip: tripKind, plateNo, tripName, tripStarttime, tripEndtime }, editedTrip) => {
      const { companyId, userId } = this.user;
      const schoolIds = getSchoolIds(this.user);
      const tripValues = { plateNo, name: tripKind, tripName: tripName.trim(), tripStarttime, tripEndtime };
      if (!editedTrip) {
        const newTrip = { ...schoolIds, emailId: userId, ...tripValues, lastUpdBy: companyId };
        return post('/routetrip/addroute', withoutEmptyValues(newTrip));
      }
      const previousRouteName = editedTrip.routeName?.trim();
      const changedTrip = {
        tripId: editedTrip.tripId,
        ...schoolIds,
        routeName: routeName.trim(),
        routetype: previousRouteName,
        ...tripValues,
        lastUpdBy: userId,
      };
      return post('/routetrip/updateroute', withoutEmptyValues(changedTrip));
    },
    successResponse: { 'Added Successfully': 'Added successfully', 'Updated Successfully': 'Updated succesfully' },
    showMessageAs: 'toast',
  });

  /**
   * The vehicles that are available for a trip in this direction. They include the vehicle of the edited trip, unless
   * the user has changed the direction.
   */
  protected readonly availablePlateNos = serverResource(() => {
    const tripKind = this.trip.entries.trip().value();
    const editedTrip = this.trip.editedRecord();
    const hasVehicle = String(editedTrip?.plateNo).trim() !== noVehicle;
    const currentPlateNo = editedTrip?.trip === tripKind && hasVehicle ? editedTrip.plateNo : '';
    const { companyId, branchId } = getCompanyIds(this.user);
    const request = get('/routetrip/getVehiclename', {
      trip: tripKind,
      plateno: currentPlateNo,
      compId: companyId,
      branchId,
    });
    return this.server.loadChoicesByKey(request, 'plateNo');
  }, []);
}
