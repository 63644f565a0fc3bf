import { Component, inject, input } from '@angular/core';
import { hidden } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Editable, ifExisting, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { withoutEmptyValues } from '@app/services/missing-values';
import { serverResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { getCompanyIds, getSchoolIds } from '../../school';
import { Trip, TripKind } from '../trip';

/** Form for adding a trip, or editing a trip and its route name. */
@Component({
  selector: 'app-route-form',
  imports: [IonButton, recordParts],
  template: `
    @let entries = tripForm.entries;
    <app-record-form popup noun="trip" [record]="tripForm">
      @if (tripForm.editedRecord()) {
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
        [dependsOn]="tripForm.editedRecord() ? undefined : entries.trip"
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

  /** The trip to edit, or `undefined` when adding one. */
  readonly value = input<Editable<Trip>>();

  private readonly getEditedTrip = () => ifExisting(this.value());

  protected readonly buildDefaults = () => ({
    routeName: '',
    trip: 'PickUp' as TripKind,
    plateNo: '',
    tripName: '',
    tripStarttime: '',
    tripEndtime: '',
  });
  protected readonly tripForm = recordForm({
    editedRecord: this.getEditedTrip,
    defaults: this.buildDefaults,
    allowMissingStoredValues: true,
    // Hide the route name when adding a trip, because we don't send one for new trips.
    rules: ({ routeName }) => hidden(routeName, () => !this.getEditedTrip()),
    validate: ({ routeName }) => this.findRouteNameError(routeName),
    showProblemAs: 'alert',
    request: (entries, editedTrip) =>
      editedTrip ? this.buildUpdateRequest(entries, editedTrip) : this.buildAddRequest(entries),
    successResponse: { 'Added Successfully': 'Added successfully', 'Updated Successfully': 'Updated succesfully' },
    showMessageAs: 'toast',
  });

  /**
   * Vehicles that are available for a trip in the selected direction. The edited trip's own vehicle also counts as
   * available in the trip's original direction.
   */
  protected readonly availablePlateNos = serverResource(() => {
    const tripKind = this.tripForm.entries.trip().value();
    const editedTrip = this.tripForm.editedRecord();
    const currentPlateNo = editedTrip?.trip === tripKind ? getPlateNo(editedTrip) : '';
    const { companyId, branchId } = getCompanyIds(this.user);
    const query = { trip: tripKind, plateno: currentPlateNo, compId: companyId, branchId };
    return this.server.loadChoicesByKey(get('/routetrip/getVehiclename', query), 'plateNo');
  }, []);

  /** Requires a route name when editing a trip, even if the stored trip doesn't have one. */
  private findRouteNameError(routeName: string) {
    const isRequired = !!this.getEditedTrip();
    return isRequired && !routeName.trim() ? 'Please Enter Route Name' : undefined;
  }

  private buildAddRequest(entries: TripEntries) {
    const { companyId, userId } = this.user;
    const newTrip = {
      ...getSchoolIds(this.user),
      emailId: userId,
      ...toTripValues(entries),
      lastUpdBy: companyId,
    };
    return post('/routetrip/addroute', withoutEmptyValues(newTrip));
  }

  private buildUpdateRequest(entries: TripEntries, { tripId, routeName: previousRouteName }: Trip) {
    const changedTrip = {
      tripId,
      ...getSchoolIds(this.user),
      routeName: entries.routeName.trim(),
      // The server expects the route's previous name as `routetype`.
      routetype: previousRouteName?.trim(),
      ...toTripValues(entries),
      lastUpdBy: this.user.userId,
    };
    return post('/routetrip/updateroute', withoutEmptyValues(changedTrip));
  }
}

type TripEntries = ReturnType<RouteFormComponent['buildDefaults']>;

/** Returns the values that we send for both new and edited trips. The server expects the direction as `name`. */
const toTripValues = ({ plateNo, trip, tripName, tripStarttime, tripEndtime }: TripEntries) => ({
  plateNo,
  name: trip,
  tripName: tripName.trim(),
  tripStarttime,
  tripEndtime,
});

/** Returns the trip's plate number, or an empty string if the server sent a dash because there's no vehicle. */
const getPlateNo = ({ plateNo }: Trip) => (String(plateNo).trim() === '-' ? '' : plateNo);
