import { Component, inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { pdfFile, excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { Popup } from '@app/blocks/popup/popup';
import { Popups } from '@app/blocks/popup/popups';
import { listResource } from '@app/services/server-resource';
import { get, remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { deletionQuestion } from '../../registers';
import { getCompanyIds } from '../../school';
import { BusStopComponent } from '../bus-stop/bus-stop.component';
import { RouteAddtionalComponent } from '../route-addtional/route-addtional.component';
import { RouteFormComponent } from '../route-form/route-form.component';
import { Trip } from '../trip';

const commonColumns: FieldColumn<Trip>[] = [
  { field: 'routeName', title: 'Route Name', centred: true },
  { field: 'plateNo', title: 'Plate No', centred: true },
  { field: 'trip', title: 'Trip', centred: true },
  { field: 'tripName', title: 'Trip Name', centred: true },
];

/** Columns for the exported files, which contain the times as stored rather than as displayed. */
const fileColumns: FieldColumn<Trip>[] = [
  ...commonColumns,
  { field: 'tripStarttime', title: 'Trip Start Time' },
  { field: 'tripEndtime', title: 'Trip End Time' },
];

const exportTitle = 'Route & Trip report';

/** Lists the school's bus trips and their routes, on a page or in a popup. */
@Component({
  selector: 'app-route-common',
  imports: [ListPage],
  template: `<app-list-page heading="Routes and trips" [popup]="isPopup" [table]="tripTable" />`,
})
export class RouteCommonComponent {
  private readonly popups = inject(Popups);
  private readonly companyIds = getCompanyIds(inject(Session).user());
  protected readonly isPopup = !!inject(Popup, { optional: true });

  protected readonly tripTable = crudTable<Trip>({
    rows: listResource<Trip>(() => this.buildTripsRequest()),
    key: 'tripId',
    columns: [
      ...commonColumns,
      {
        field: 'showtripStarttime',
        title: 'Trip Start Time',
        centred: true,
        sortValue: trip => trip.tripStarttime,
      },
      { field: 'showtripEndtime', title: 'Trip End Time', centred: true, sortValue: trip => trip.tripEndtime },
      {
        button: 'Show Bus Stop',
        title: 'Action',
        onClick: trip => this.popups.open(BusStopComponent, { value: trip }),
      },
    ],
    emptyCells: { text: '---' },
    form: RouteFormComponent,
    removal: {
      confirmation: deletionQuestion,
      deletion: {
        request: ({ tripId }) => remove('/routetrip/deleteRoute', { tripid: tripId }),
        successMessage: 'Deleted successfully',
        verifyInList: { listRequest: () => this.buildTripsRequest(), idField: 'tripId' },
      },
    },
    actions: [
      {
        label: 'Add bus stop',
        icon: 'location-outline',
        refreshRowsFirst: true,
        onRow: trip => this.openFormForNewStop(trip),
      },
    ],
    exports: [excelFile(exportTitle, fileColumns), pdfFile(exportTitle, fileColumns)],
  });

  /** Returns the request for the list of trips, which the server's path calls routes. */
  private buildTripsRequest() {
    return get('/routetrip/getRoute', this.companyIds);
  }

  private openFormForNewStop({ tripId }: Trip) {
    return this.popups.open(RouteAddtionalComponent, { value: tripId });
  }
}
