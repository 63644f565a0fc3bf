import { Component, inject, input } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popup } from '@app/blocks/popup/popup';
import { listResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { emptyCells } from '../../registers';
import { schoolOf } from '../../school';
import { unsureOfStop } from '../stop-lists';
import { DriverStop, Trip } from '../trip';

/** Fields of the recorded stops that are not copied, because the server sets them itself. */
const own = [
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

/** Lists the stops that the bus driver has recorded, and copies them to the trip. */
@Component({
  selector: 'app-add-bus-stop',
  imports: [ListPage],
  template: `<app-list-page popup heading="Stops recorded by the driver of {{ value().plateNo }}" [table]="table" />`,
})
export class AddBusStopComponent {
  private readonly serverActions = inject(ServerActions);
  readonly popup = inject(Popup);
  private readonly school = schoolOf(inject(Session).user());

  readonly value = input.required<Trip>();

  private readonly stops = listResource<DriverStop>(() => {
    const { plateNo: plateno, trip } = this.value();
    return get('/routetrip/getDriverBusstop', { ...this.school, plateno, trip });
  });

  protected readonly table: Table<DriverStop> = {
    rows: this.stops,
    columns: [
      { field: 'stopname', title: 'Bus Stop', centred: true },
      { field: 'arrivaltime', title: 'Arrival Time', centred: true },
      { field: 'latlng', title: 'Lat,Lng', centred: true },
      { field: 'address', title: 'Address', centred: true },
    ],
    emptyCells: emptyCells,
    emptyMessage: 'The driver has not recorded any stops yet',
    actions: [
      {
        label: 'Copy all to the trip',
        primary: true,
        when: () => !!this.stops.value().length,
        run: () => void this.copy(),
      },
    ],
  };

  private async copy() {
    const { schoolId } = this.school;
    const copies = this.stops.value().map(stop => ({
      ...Object.fromEntries(Object.entries(stop).filter(([key]) => !own.includes(key))),
      tripid: stop.id,
      branchid: schoolId,
      createdby: schoolId,
      schoolid: schoolId,
      routeid: String(this.value().tripId),
    }));
    const request = post('/routetrip/addDriverBusstop', copies);
    const expected = { successResponse: 'Added Successfully', howToCheck: unsureOfStop };
    if (await this.serverActions.submit(request, expected)) await this.popup.close();
  }
}
