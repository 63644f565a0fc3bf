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
import { howToCheckStops } from '../stop-lists';
import { DriverStop, Trip } from '../trip';

/** Fields of the recorded stops that are not copied, because the server sets them itself. */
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

/** Lists the stops that the bus driver has recorded, and copies them to the trip. */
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
    const copiedStops = this.recordedStops.value().map(stop => this.buildCopy(stop));
    const request = post('/routetrip/addDriverBusstop', copiedStops);
    const expected = { successResponse: 'Added Successfully', howToCheck: howToCheckStops };
    if (await this.serverActions.submit(request, expected)) await this.popup.close();
  }

  private buildCopy(recordedStop: DriverStop) {
    const { schoolId } = this.schoolIds;
    const copiedFields = Object.entries(recordedStop).filter(([key]) => !fieldsSetByServer.includes(key));
    return {
      ...Object.fromEntries(copiedFields),
      // The server expects the id of the recorded stop as `tripid`, and the id of the trip as `routeid`.
      tripid: recordedStop.id,
      branchid: schoolId,
      createdby: schoolId,
      schoolid: schoolId,
      routeid: String(this.value().tripId),
    };
  }
}
