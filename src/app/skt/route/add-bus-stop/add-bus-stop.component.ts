import { Component, inject, input } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popup } from '@app/blocks/popup/popup';
import { listResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { emptyCells } from '../../registers';
import { getSchoolIds } from '../../school';
import { checkStopsHint } from '../stop-lists';
import { DriverStop, Trip } from '../trip';

/**
 * Fields of a recorded stop that we don't copy, because the server sets them for the new stop. The exception is
 * `createdby`, which `toServerIds` fills in.
 */
const fieldsSetByServer = [
  'id',
  'trip',
  'plateno',
  'mobileno',
  'stopno',
  'status',
  'address',
  'companyid',
  'createdby',
  'createddate',
  'updatedby',
  'updateddate',
];

/** Lists the stops that the bus driver has recorded, and lets the user copy them to the trip. */
@Component({
  selector: 'app-add-bus-stop',
  imports: [ListPage],
  template: `<app-list-page
    popup
    heading="Stops recorded by the driver of {{ value().plateNo }}"
    [table]="recordedStopTable"
  />`,
})
export class AddBusStopComponent {
  private readonly serverActions = inject(ServerActions);
  readonly popup = inject(Popup);
  private readonly schoolIds = getSchoolIds(inject(Session).user());

  /** The trip to copy the stops to. */
  readonly value = input.required<Trip>();

  private readonly recordedStops = listResource<DriverStop>(() => {
    const { plateNo: plateno, trip } = this.value();
    return get('/routetrip/getDriverBusstop', { ...this.schoolIds, plateno, trip });
  });

  protected readonly recordedStopTable: Table<DriverStop> = {
    rows: this.recordedStops,
    columns: [
      { field: 'stopname', title: 'Bus Stop', centred: true },
      { field: 'arrivaltime', title: 'Arrival Time', centred: true },
      { field: 'latlng', title: 'Lat,Lng', centred: true },
      { field: 'address', title: 'Address', centred: true },
    ],
    emptyCells,
    emptyMessage: 'The driver has not recorded any stops yet',
    actions: [
      {
        label: 'Copy all to the trip',
        primary: true,
        when: () => !!this.recordedStops.value().length,
        run: () => void this.copyStops(),
      },
    ],
  };

  private async copyStops() {
    const tripStops = this.recordedStops.value().map(stop => this.toTripStop(stop));
    const request = post('/routetrip/addDriverBusstop', tripStops);
    const expected = { successResponse: 'Added Successfully', noResponseHint: checkStopsHint };
    if (await this.serverActions.submit(request, expected)) await this.popup.close();
  }

  /** Turns a recorded stop into a new stop for the trip. */
  private toTripStop(recordedStop: DriverStop) {
    const copiedFields = Object.entries(recordedStop).filter(([key]) => !fieldsSetByServer.includes(key));
    const ids = toServerIds({
      recordedStopId: recordedStop.id,
      tripId: String(this.value().tripId),
      schoolId: this.schoolIds.schoolId,
    });
    return { ...Object.fromEntries(copiedFields), ...ids };
  }
}

/**
 * Maps the IDs to the server's keys. Two of these are misleading: `tripid` is the recorded stop's ID, and `routeid` is
 * the trip's.
 */
const toServerIds = ({
  recordedStopId,
  tripId,
  schoolId,
}: Record<'recordedStopId' | 'tripId' | 'schoolId', string>) => ({
  tripid: recordedStopId,
  routeid: tripId,
  branchid: schoolId,
  schoolid: schoolId,
  createdby: schoolId,
});
