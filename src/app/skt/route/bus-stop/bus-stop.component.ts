import { Component, computed, inject, input, signal } from '@angular/core';
import { printout } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { Popup } from '@app/blocks/popup/popup';
import { Popups } from '@app/blocks/popup/popups';
import { remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { deletionQuestion, emptyCells, contactSupportMessage } from '../../registers';
import { getCompanyIds } from '../../school';
import { AddBusStopComponent } from '../add-bus-stop/add-bus-stop.component';
import { RouteAddtionalComponent } from '../route-addtional/route-addtional.component';
import { tripStopsResource } from '../stop-lists';
import { StopsMapComponent } from '../stops-map.component';
import { BusStop, Trip } from '../trip';

/** The stops of a trip with their arrival times, as a list and on a map. */
@Component({
  selector: 'app-bus-stop',
  imports: [ListPage, StopsMapComponent],
  template: `
    <app-list-page popup [heading]="heading()" [table]="stopTable" [(current)]="selectedStop">
      <app-stops-map
        ngProjectAs="app-record-form"
        [stops]="stops.value()"
        [selectedStop]="selectedStop()"
        (stopClick)="selectedStop.set($event)"
      />
    </app-list-page>
  `,
})
export class BusStopComponent {
  readonly popup = inject(Popup);
  private readonly popups = inject(Popups);
  private readonly companyIds = getCompanyIds(inject(Session).user());

  /** The trip whose stops are shown. */
  readonly value = input.required<Trip>();

  /** Includes the route, because trips on different routes can have the same name, such as "Morning". */
  protected readonly heading = computed(() => {
    const { routeName, tripName } = this.value();
    return `Bus stops on ${[routeName, tripName].filter(Boolean).join(', ')}`;
  });

  protected readonly selectedStop = signal<BusStop | undefined>(undefined);
  protected readonly stops = tripStopsResource(() => this.value().tripId);

  protected readonly stopTable = crudTable<BusStop>({
    rows: this.stops,
    key: 'stopPointId',
    columns: [
      { field: 'arrivalTime', title: 'Arrival Time', centred: true },
      { field: 'stopName', title: 'Bus Stop', centred: true, rowHeader: true },
    ],
    emptyCells,
    add: () => this.openFormForNewStop(),
    edit: stop => this.openFormForExistingStop(stop),
    removal: {
      confirmation: deletionQuestion,
      // If the user cancels, deselect the stop, or the map would keep it highlighted.
      onCancel: () => this.selectedStop.set(undefined),
      deletion: {
        request: ({ stopPointId }) => remove('/routetrip/deleteBusstop', { stopPointId }, { body: this.companyIds }),
        successMessage: 'Bus Stop Details Deleted successfully',
        successResponse: 'success',
        refusalMessages: contactSupportMessage,
        // Return to the list of trips.
        afterDeletion: () => this.popup.close(),
      },
    },
    actions: [{ label: 'Driver stops', icon: 'bus-outline', run: () => void this.openDriverStops() }],
    exports: () => [printout(this.heading())],
  });

  private openFormForNewStop() {
    const { tripId } = this.value();
    return this.popups.open(RouteAddtionalComponent, { value: tripId });
  }

  private openFormForExistingStop(stop: BusStop) {
    // The type of the form's `value` requires `submit` for existing stops.
    return this.popups.open(RouteAddtionalComponent, { value: { ...stop, submit: 'available' } });
  }

  private async openDriverStops() {
    const trip = this.value();
    await this.popups.open(AddBusStopComponent, { value: trip });
    this.stops.reload();
  }
}
