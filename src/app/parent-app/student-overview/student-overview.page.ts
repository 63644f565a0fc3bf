import { Component, computed, inject, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { Chart } from '@app/blocks/chart/chart';
import { ChartComponent } from '@app/blocks/chart/chart.component';
import { MapComponent } from '@app/blocks/map/map.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { toPath, parseTrack } from '@app/components/vts-trackhistory/track';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { hasPosition, getPosition } from '@app/services/live/live-record';
import type { BoundMap } from '@app/services/maps/bound-map';
import { drawingLayer } from '@app/services/maps/map-layers';
import { parseWholeNumber } from '@app/services/numbers';
import { get, post } from '@app/services/server/request';
import { readChoices } from '@app/services/server/choices';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { isMorning, today } from '@app/services/today';
import type { SchoolBus } from '../shared/child';
import { SelectedChild } from '../shared/selected-child';
import { NoBusComponent } from '../shared/no-bus.component';

const attendanceTooltipLabel = 'Percentege';

/** Parses a list of names, such as routes. Servers may also send a single name or record instead of a list. */
function parseTexts(response: unknown) {
  if (response === 'No Data') return [];
  return readChoices(Array.isArray(response) ? response : [response]);
}

/** Overview of a child: their attendance, the alerts that their parents get, and the bus with its routes. */
@Component({
  selector: 'app-student-overview',
  imports: [
    ResourceStatusComponent,
    ChartComponent,
    IonButton,
    MapComponent,
    NoBusComponent,
    PageComponent,
    RouterLink,
  ],
  template: `
    <app-page width="reading" back="/student-dashboard" [heading]="selectedChild.name()">
      <section class="panel">
        <h2>Attendance</h2>
        <app-resource-status [resource]="attendance">
          <app-chart label="Attendance" [chart]="attendanceChart()" />
        </app-resource-status>
        <a routerLink="/parent-tab/student-overview/attendence-report">Day by day</a>
      </section>
      <section class="panel">
        <h2>You are notified when</h2>
        <app-resource-status emptyMessage="The school has not set up any alerts for you yet." [resource]="alerts">
          <ul>
            @for (alert of alerts.value(); track $index) {
              <li>{{ alert }}</li>
            }
          </ul>
        </app-resource-status>
      </section>
      <section class="panel">
        <h2>The bus</h2>
        @for (vin of [bus()?.vin]; track vin) {
          @if (vin) {
            <app-resource-status emptyMessage="The bus has no route yet." [resource]="routes">
              <ul>
                @for (route of routes.value(); track $index) {
                  <li>{{ route }}</li>
                }
              </ul>
            </app-resource-status>
            <app-map tilesOnly (ready)="showBus($event)" />
            <ion-button fill="outline" [disabled]="!map()" (click)="showTrack()">
              Show where it went this {{ isMorning() ? 'morning' : 'afternoon' }}
            </ion-button>
          } @else {
            <app-no-bus />
          }
        }
      </section>
    </app-page>
  `,
  styles: `
    section {
      display: grid;
      gap: 8px;
      margin-bottom: 8px;
    }

    ul {
      display: grid;
      gap: 4px;
      padding-left: 20px;
      list-style: disc;
      font-size: 16px;
    }

    a {
      min-height: 44px;
      align-content: center;
      color: var(--accent);
      font-weight: 600;
    }

    app-map {
      height: 240px;
    }
  `,
})
export class StudentOverviewPage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);
  protected readonly selectedChild = inject(SelectedChild);
  private readonly parentId = inject(Session).user().userId;

  protected readonly bus = this.selectedChild.bus;
  protected readonly map = signal<BoundMap | undefined>(undefined);
  protected readonly isMorning = isMorning;

  protected readonly attendance = serverResource(
    () => this.server.loadRecord<Partial<Record<'present' | 'absent', number>>>(get('/parentapp/attendanceReport')),
    {},
  );
  protected readonly alerts = serverResource(
    () =>
      this.server.loadParsed(
        // The server expects the parent's id as `companyId`.
        get('/parentapp/getPreferences', { key: 'ParentappAlerts', companyId: this.parentId }),
        parseTexts,
      ),
    [],
  );
  protected readonly routes = serverResource(() => {
    const bus = this.bus();
    return bus && this.server.loadParsed(get('/parentapp/routes', { vin: bus.dashboardVin }), parseTexts);
  }, []);

  protected readonly attendanceChart = computed((): Chart | undefined => {
    const { present, absent } = this.attendance.value();
    const dayCounts = [present, absent].map(parseWholeNumber);
    const hasDays = dayCounts.some(count => !!count);
    if (!hasDays) return undefined;
    return {
      kind: 'pie',
      is3d: true,
      categories: ['Present', 'Absent'],
      series: [{ name: attendanceTooltipLabel, values: dayCounts }],
      colours: ['#ff9025', '#7d7d7d'],
      tooltip: ({ percentage }) => [`${attendanceTooltipLabel}: `, `${percentage.toFixed(1)}%`],
    };
  });

  protected showBus(map: BoundMap) {
    this.map.set(map);
    const bus = this.bus();
    if (bus && hasPosition(bus)) map.setCenter(getPosition(bus));
  }

  /** Draws where the bus has been this morning or this afternoon, depending on the time of day. */
  protected async showTrack() {
    const bus = this.bus()!;
    const map = this.map()!;
    const points = await this.serverActions.withLoader(this.loadHalfDayTrack(bus));
    // While the track was loading, the school may have assigned the child a different bus, or none.
    const isBusStillShown = bus.vin === this.bus()?.vin;
    if (!isBusStillShown) return;
    if (!points) return this.dialogs.presentNoResponse();

    const path = toPath(points);
    if (!path.length) return this.dialogs.presentToast('The bus has not set off yet');
    map.clearLayers([drawingLayer]);
    map.createLine(path);
    map.fitBounds(path);
  }

  /** Loads the bus's track since midnight or, in the afternoon, since noon. */
  private loadHalfDayTrack({ dashboardVin: vin }: SchoolBus) {
    const date = today();
    const amOrPm = isMorning() ? 'AM' : 'PM';
    const request = post('/device/trackhistory', {
      vin,
      // 12:00 AM is midnight, 12:00 PM is noon.
      fromDate: `${date} 12:00:00 ${amOrPm}`,
      toDate: `${date} 11:59:59 ${amOrPm}`,
    });
    return this.server.loadParsed(request, parseTrack);
  }
}
