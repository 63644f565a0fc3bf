import { Component, computed, inject } from '@angular/core';
import { exhaustMap, map, timer } from 'rxjs';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { formatTime } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { SelectedChild } from '../shared/selected-child';
import { NoBusComponent } from '../shared/no-bus.component';
import { BusRoute, isStopOfChild, getStopProgress, parseRoutes } from './bus-route';

/** How often the stops are reloaded, in milliseconds. */
const refreshInterval = 60_000;
const noRoutes = { routes: [] as BusRoute[], loadedAt: '' };

/** The stops of the child's bus, with arrival times and distances. */
@Component({
  selector: 'app-rout-map',
  imports: [ResourceStatusComponent, IonIcon, NoBusComponent, PageComponent],
  template: `
    <app-page width="reading" back="/student-dashboard" [heading]="selectedChild.name()">
      @if (selectedChild.bus()) {
        <button bar type="button" class="icon-button" aria-label="Refresh the times" (click)="stops.reload()">
          <ion-icon name="refresh-outline" aria-hidden="true" />
        </button>
      }
      @if (!selectedChild.bus()) {
        <app-no-bus />
      } @else {
        <app-resource-status [resource]="stops">
          <p>Times as of {{ stops.value().loadedAt }}</p>
          @for (childStop of upcomingChildStops(); track $index) {
            @let progress = getStopProgress(childStop);
            <p class="panel next">
              {{ childStop.routeName }} {{ progress ? 'at' : 'reaches' }} {{ childStop.stop }}
              <strong>{{ progress || childStop.approximateReachTime || 'at a time not yet known' }}</strong>
            </p>
          }
          @for (route of stops.value().routes; track $index) {
            <section class="panel">
              <h2>{{ route.routeName }}</h2>
              <ol>
                @for (stop of route.routesDatas; track $index) {
                  <li
                    [class.passed]="getStopProgress(stop) === 'Passed'"
                    [class.own]="isStopOfChild(route.routeName, stop.stop)"
                  >
                    <strong>{{ stop.stop }}</strong>
                    <b>{{ stop.approximateReachTime }}</b>
                    <span>{{ stop.adderss }}</span>
                    <span>{{ getStopProgress(stop) }} {{ stop.distanceTravelled }}</span>
                  </li>
                }
              </ol>
            </section>
          } @empty {
            <p>The bus has no route yet.</p>
          }
        </app-resource-status>
      }
    </app-page>
  `,
  styleUrl: './rout-map.page.css',
})
export class RoutMapPage {
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  protected readonly selectedChild = inject(SelectedChild);

  /** Reloads every minute, so that parents waiting for the bus see up-to-date arrival times. */
  protected readonly stops = serverResource(() => {
    if (!this.selectedChild.bus()) return undefined;
    const { userId } = this.session.user();
    const request = get('/parentapp/routeMap', { parentId: userId, stin: this.selectedChild.stin() });
    return timer(0, refreshInterval).pipe(
      exhaustMap(() => this.server.loadParsed(request, parseRoutes)),
      map(routes => routes && { routes, loadedAt: formatHoursAndMinutes(new Date()) }),
    );
  }, noRoutes);

  protected readonly getStopProgress = getStopProgress;
  /** The child's stops that the bus hasn't passed yet. */
  protected readonly upcomingChildStops = computed(() => {
    const { routes } = this.stops.value();
    const allStops = routes.flatMap(({ routeName, routesDatas }) => routesDatas.map(stop => ({ routeName, ...stop })));
    return allStops.filter(stop => this.isStopOfChild(stop.routeName, stop.stop) && getStopProgress(stop) !== 'Passed');
  });

  protected isStopOfChild(routeName: string, stop: string) {
    return isStopOfChild(this.selectedChild.record(), this.stops.value().routes, routeName, stop);
  }
}

const formatHoursAndMinutes = (date: Date) => formatTime(date).slice(0, 5);
