import { Component, computed, inject, input, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { LocationPicker } from '@app/components/lat-long-map-picker/location-picker';
import { withoutEmptyValues } from '@app/services/missing-values';
import { post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { getSchoolIds } from '../../school';
import { tripStopsResource, checkStopsHint } from '../stop-lists';
import { StopsMapComponent } from '../stops-map.component';
import { BusStop } from '../trip';

/** This form sends the same order number for every stop. */
const fixedOrderNo = '1';

/** Form for adding a stop to a trip, or editing an existing one. */
@Component({
  selector: 'app-route-addtional',
  imports: [ResourceStatusComponent, IonButton, recordParts, StopsMapComponent],
  template: `
    @let entries = stopForm.entries;
    <app-record-form popup noun="bus stop" [record]="stopForm">
      <app-stops-map showPins [stops]="stopsOnMap()" />
      @if (otherStops.failed()) {
        <app-resource-status failureMessage="The trip's other stops could not be loaded." [resource]="otherStops" />
      }
      <app-input label="Bus stop" [formField]="entries.stopName" />
      <app-input label="Arrival time" type="time" [formField]="entries.arrivalTime" />
      <app-field label="Place">
        <input readonly placeholder="Not chosen yet" [value]="roundedPosition()" />
        <ion-button class="tool" fill="outline" (click)="choosePosition()">Choose on the map</ion-button>
      </app-field>
    </app-record-form>
  `,
})
export class RouteAddtionalComponent {
  private readonly locationPicker = inject(LocationPicker);
  private readonly user = inject(Session).user();

  /** The stop to edit or, when adding one, the ID of its trip. */
  readonly value = input.required<string | number | (BusStop & { submit: string })>();
  private readonly editedStop = computed(() => {
    const value = this.value();
    return typeof value === 'object' ? value : undefined;
  });
  /** ID of the trip to add a stop to. `undefined` when editing a stop, because its record doesn't include the trip. */
  private readonly tripId = computed(() => {
    const value = this.value();
    return typeof value === 'object' ? undefined : value;
  });

  protected readonly stopForm = recordForm({
    editedRecord: this.editedStop,
    defaults: () => ({ stopName: '', arrivalTime: '', zone: '' }),
    fromRecord: ({ editlatlng }) => ({ zone: editlatlng }),
    allowMissingStoredValues: true,
    optionalFields: ['zone'],
    request: ({ stopName, arrivalTime, zone }, editedStop) => {
      const stopValues = {
        stopName,
        arrivalTime,
        orderNo: fixedOrderNo,
        // In this request, `latlng` is the stop's whole zone, not just the centre as in the list of stops.
        latlng: zone,
        lastUpdBy: this.user.userId,
        ...getSchoolIds(this.user),
      };
      if (editedStop) {
        const { stopPointId } = editedStop;
        return post('/routetrip/updateBusstop', withoutEmptyValues({ stopPointId, ...stopValues }));
      }
      return post('/routetrip/addBusstop', { ...withoutEmptyValues(stopValues), tripId: this.tripId() });
    },
    successResponse: { 'Added Successfully': 'Bus Stop Details Added successfully.' },
    refusalMessages: 'Please check the values.',
    optionsWhenEditing: {
      successResponse: { 'Updated Successfully': 'Bus Stop Details Updated Successfully.' },
      refusalMessages: 'Try again later.',
    },
    noResponseHint: checkStopsHint,
    showMessageAs: 'toast',
  });

  /** The stop's position as "latitude,longitude", or an empty string if it has none yet. */
  private readonly position = computed(() => {
    const zone = this.stopForm.entries.zone().value();
    const [centre] = zone.split('|');
    return centre;
  });
  protected readonly roundedPosition = computed(() => {
    const coordinates = this.position().split(',');
    return coordinates.map(degrees => (degrees ? Number(degrees).toFixed(4) : '')).join(', ');
  });

  /** The trip's other stops, for the map. Not loaded when editing a stop, because we don't know its trip. */
  protected readonly otherStops = tripStopsResource(() => {
    const tripId = this.tripId();
    return tripId === undefined ? undefined : String(tripId);
  });
  protected readonly stopsOnMap = computed(() => {
    const latlng = this.position();
    // Untracked so that we don't redraw the map while the user is typing the stop's name.
    const { stopName, arrivalTime, zone } = untracked(this.stopForm.entries().value);
    const stopInForm: BusStop = { stopPointId: '', stopName, arrivalTime, editlatlng: zone, latlng };
    return [...this.otherStops.value(), stopInForm];
  });

  protected async choosePosition() {
    const zoneField = this.stopForm.entries.zone();
    const pickedLocation = await this.locationPicker.pickLocation(zoneField.value());
    if (!pickedLocation) return;
    zoneField.value.set(pickedLocation.zone);
    zoneField.markAsDirty();
  }
}
