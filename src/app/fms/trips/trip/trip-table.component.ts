import { Component, inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { pdfFile, excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { formatSignedAmount } from '@app/components/books/signed-amount';
import { Trip } from '@app/components/books/trip';
import { listResource } from '@app/services/server-resource';
import { get, serverUrl } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { TripFormComponent } from './trip-form.component';
import { createTripRemoval } from '../../shared/record-removal';

/** Servers may send these strings for a missing location, and for the end time of a trip that hasn't ended yet. */
const missingLocation = ',';
const missingEndTime = ' ';

/** Whether the trip made a profit, which the server marks with a plus sign. */
const hasProfit = ({ cost: signedBalance }: Trip) => String(signedBalance).includes('+');

const vehicle: FieldColumn<Trip> = { field: 'vin', title: 'Vehicle No', width: 105 };
const tripName: FieldColumn<Trip> = { field: 'tripname', title: 'Trip Name', width: 110 };
const startTime: FieldColumn<Trip> = { field: 'startdate', title: 'Start Time', kind: 'date' };
const endTime: FieldColumn<Trip> = { field: 'enddate', title: 'End Time', kind: 'date' };
const startPlace: FieldColumn<Trip> = { field: 'startlocation', title: 'Start Location', width: 112 };
const endPlace: FieldColumn<Trip> = { field: 'endlocation', title: 'End Location', width: 140 };
const resultColumns: FieldColumn<Trip>[] = [
  { field: 'distance', title: 'Travel Distance', kind: 'number' },
  { field: 'duration', title: 'Time Duration' },
  {
    field: 'cost',
    title: 'Cost',
    kind: 'amount',
    text: ({ cost }) => formatSignedAmount(cost),
    cellColours: trip => ({ background: '', ink: hasProfit(trip) ? 'var(--success)' : 'var(--danger)' }),
  },
  { field: 'status', title: 'Status' },
];
const exportColumns = [vehicle, startTime, startPlace, tripName, endTime, endPlace, ...resultColumns];

@Component({
  selector: 'app-trip-table',
  imports: [ListPage],
  template: `<app-list-page heading="Trips" [table]="tripTable" />`,
})
export class TripTableComponent {
  private readonly session = inject(Session);

  protected readonly tripTable = crudTable<Trip>({
    rows: listResource<Trip>(() =>
      get(serverUrl('fmsUrl', '/trip/getFmsTripAll'), { companyid: this.session.user().companyId }),
    ),
    key: 'id',
    emptyMessage: 'No trips',
    emptyCells: { text: '---', alsoEmpty: [missingLocation, missingEndTime] },
    columns: [vehicle, tripName, startTime, endTime, startPlace, endPlace, ...resultColumns],
    exports: [excelFile('Trip Details', exportColumns), pdfFile('Trip Details', exportColumns)],
    form: TripFormComponent,
    removal: { noRowMessage: 'Please select a row to Delete', ...createTripRemoval() },
    card: {
      headingField: 'tripname',
      detailColumns: [vehicle, startTime, endTime, startPlace, endPlace, ...resultColumns],
    },
  });
}
