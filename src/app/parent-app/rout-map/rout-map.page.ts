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
import { ChosenChild } from '../shared/chosen-child';
import { NoBusComponent } from '../shared/no-bus.component';
import { BusRoute, isOwnStop, getStopProgress, parseRoutes } from './bus-route';

const minute = 60_000;
const nothing = { routes: [] as BusRoute[], readAt: '' };

/** The stops of the child's bus, with arrival times and distances. */
@Component({
  selector: 'app-rout-map',
  imports: [ResourceStatusComponent, IonIcon, NoBusComponent, PageComponent],
  template: `
    <app-page width="reading" back="/student-dashboard" [heading]="child.name()">
      @if (child.bus()) {
        <button bar type="button" class="icon-button" aria-label="Refresh the times" (click)="stops.reload()">
          <ion-icon name="refresh-outline" aria-hidden="true" />
        </button>
      }
      @if (!child.bus()) {
        <app-no-bus />
      } @else {
        <app-resource-status [resource]="stops">
          <p>Times as of {{ stops.value().readAt }}</p>
          @for (own of next(); track $index) {
            @let progress = getStopProgress(own);
            <p class="panel next">
              {{ own.routeName }} {{ progress ? 'at' : 'reaches' }} {{ own.stop }}
              <strong>{{ progress || own.approximateReachTime || 'at a time not yet known' }}</strong>
            </p>
          }
          @for (route of stops.value().routes; track $index) {
            <section class="panel">
              <h2>{{ route.routeName }}</h2>
              <ol>
                @for (stop of route.routesDatas; track $index) {
                  <li
                    [class.passed]="getStopProgress(stop) === 'Passed'"
                    [class.own]="isOwn(route.routeName, stop.stop)"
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
  protected readonly child = inject(ChosenChild);

  /** Reloads the stops every minute, so that parents who are waiting for the bus see its current arrival time. */
  protected readonly stops = serverResource(() => {
    if (!this.child.bus()) return undefined;
    const request = get('/parentapp/routeMap', { parentId: this.session.user().userId, stin: this.child.stin() });
    return timer(0, minute).pipe(
      exhaustMap(() => this.server.loadParsed(request, parseRoutes)),
      map(routes => routes && { routes, readAt: formatTime(new Date()).slice(0, 5) }),
    );
  }, nothing);

  protected readonly getStopProgress = getStopProgress;
  /** The child's stops that the bus hasn't reached yet. */
  protected readonly next = computed(() =>
    this.stops
      .value()
      .routes.flatMap(({ routeName, routesDatas }) => routesDatas.map(stop => ({ routeName, ...stop })))
      .filter(stop => this.isOwn(stop.routeName, stop.stop) && getStopProgress(stop) !== 'Passed'),
  );

  protected isOwn(routeName: string, stop: string) {
    return isOwnStop(this.child.child(), this.stops.value().routes, routeName, stop);
  }
}
