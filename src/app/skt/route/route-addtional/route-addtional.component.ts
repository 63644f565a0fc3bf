import { Component, computed, inject, input, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { LocationPicker } from '@app/components/lat-long-map-picker/location-picker';
import { withoutEmptyValues } from '@app/services/missing-values';
import { post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { schoolOf } from '../../school';
import { stopsOf, unsureOfStop } from '../stop-lists';
import { StopsMapComponent } from '../stops-map.component';
import { BusStop } from '../trip';

/** Form to add a stop to a trip, or to edit a stop. */
@Component({
  selector: 'app-route-addtional',
  imports: [ResourceStatusComponent, IonButton, recordParts, StopsMapComponent],
  template: `
    @let entries = stop.entries;
    <app-record-form popup noun="bus stop" [record]="stop">
      <app-stops-map pins [stops]="shown()" />
      @if (others.failed()) {
        <app-resource-status failureMessage="The trip's other stops could not be loaded." [resource]="others" />
      }
      <app-input label="Bus stop" [formField]="entries.stopName" />
      <app-input label="Arrival time" type="time" [formField]="entries.arrivalTime" />
      <app-field label="Place">
        <input readonly placeholder="Not chosen yet" [value]="roundedPlace()" />
        <ion-button class="tool" fill="outline" (click)="choosePlace()">Choose on the map</ion-button>
      </app-field>
    </app-record-form>
  `,
})
export class RouteAddtionalComponent {
  private readonly picker = inject(LocationPicker);
  private readonly user = inject(Session).user();

  /** Id of the trip that gets a new stop, or the stop to edit. */
  readonly value = input.required<string | number | (BusStop & { submit: string })>();
  private readonly edited = computed(() => {
    const value = this.value();
    return typeof value === 'object' ? value : undefined;
  });

  protected readonly stop = recordForm({
    record: this.edited,
    defaults: () => ({ stopName: '', arrivalTime: '', editlatlng: '' }),
    allowStoredGaps: true,
    optional: ['editlatlng'],
    request: ({ stopName, arrivalTime, editlatlng: latlng }, edited) => {
      const entered = { stopName, arrivalTime, orderNo: '1', latlng };
      const by = { lastUpdBy: this.user.userId, ...schoolOf(this.user) };
      return edited
        ? post('/routetrip/updateBusstop', withoutEmptyValues({ stopPointId: edited.stopPointId, ...entered, ...by }))
        : post('/routetrip/addBusstop', { ...withoutEmptyValues({ ...entered, ...by }), tripId: this.value() });
    },
    successResponse: { 'Added Successfully': 'Bus Stop Details Added successfully.' },
    refusalMessages: 'Please check the values.',
    whenEditing: {
      successResponse: { 'Updated Successfully': 'Bus Stop Details Updated Successfully.' },
      refusalMessages: 'Try again later.',
    },
    howToCheck: unsureOfStop,
    showMessageAs: 'toast',
  });
  protected readonly place = computed(() => this.stop.entries.editlatlng().value().split('|')[0]);

  protected readonly roundedPlace = computed(() =>
    this.place()
      .split(',')
      .map(degrees => degrees && Number(degrees).toFixed(4))
      .join(', '),
  );

  /**
   * The other stops of the trip, for the map. Empty if a stop is edited, because its record doesn't contain the trip.
   */
  protected readonly others = stopsOf(() => (this.edited() ? undefined : String(this.value())));
  protected readonly shown = computed(() => {
    const latlng = this.place();
    const entered = untracked(this.stop.entries().value);
    return [...this.others.value(), { stopPointId: '', ...entered, latlng }];
  });

  protected async choosePlace() {
    const place = this.stop.entries.editlatlng();
    const picked = await this.picker.pick(place.value());
    if (!picked) return;
    place.value.set(picked.zone);
    place.markAsDirty();
  }
}
