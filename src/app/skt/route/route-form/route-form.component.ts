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
import { companyOf, schoolOf } from '../../school';
import { Trip, TripKind } from '../trip';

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
        [choices]="plates"
        [dependsOn]="trip.editedRecord() ? undefined : entries.trip"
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

  readonly value = input<Editable<Trip>>();

  protected readonly fresh = () => ({
    routeName: '',
    trip: 'PickUp' as TripKind,
    plateNo: '',
    tripName: '',
    tripStarttime: '',
    tripEndtime: '',
  });
  protected readonly trip = recordForm({
    record: () => ifEditable(this.value()),
    defaults: this.fresh,
    allowStoredGaps: true,
    rules: ({ routeName }) => hidden(routeName, () => !ifEditable(this.value())),
    validate: ({ routeName }) => !!ifEditable(this.value()) && !routeName.trim() && 'Please Enter Route Name',
    showProblemAs: 'alert',
    request: ({ routeName, trip: name, plateNo, tripName, tripStarttime, tripEndtime }, edited) => {
      const entered = { plateNo, name, tripName: tripName.trim(), tripStarttime, tripEndtime };
      const { companyId, userId } = this.user;
      const school = schoolOf(this.user);
      return edited
        ? post(
            '/routetrip/updateroute',
            withoutEmptyValues({
              tripId: edited.tripId,
              ...school,
              routeName: routeName.trim(),
              routetype: edited.routeName?.trim(),
              ...entered,
              lastUpdBy: userId,
            }),
          )
        : post(
            '/routetrip/addroute',
            withoutEmptyValues({ ...school, emailId: userId, ...entered, lastUpdBy: companyId }),
          );
    },
    successResponse: { 'Added Successfully': 'Added successfully', 'Updated Successfully': 'Updated succesfully' },
    showMessageAs: 'toast',
  });

  /**
   * The vehicles that are available for a trip in this direction. They include the vehicle of the edited trip, unless
   * the user has changed the direction.
   */
  protected readonly plates = serverResource(() => {
    const trip = this.trip.entries.trip().value();
    const edited = this.trip.editedRecord();
    const plateno = edited?.trip === trip && String(edited.plateNo).trim() !== '-' ? edited.plateNo : '';
    const { companyId: compId, branchId } = companyOf(this.user);
    return this.server.loadChoicesByKey(
      get('/routetrip/getVehiclename', { trip, plateno, compId, branchId }),
      'plateNo',
    );
  }, []);
}
