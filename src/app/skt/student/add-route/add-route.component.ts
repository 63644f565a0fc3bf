import { Component, computed, effect, inject, input, linkedSignal, signal } from '@angular/core';
import { map } from 'rxjs';
import { IonButton } from '@ionic/angular/ion-button';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { toNumberText } from '@app/blocks/form/numbers';
import { MapComponent } from '@app/blocks/map/map.component';
import { Questions } from '@app/blocks/questions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { MapSearchComponent } from '@app/components/map-search/map-search.component';
import { parsePosition } from '@app/components/map-search/parse-position';
import { Dialogs } from '@app/services/dialogs';
import { serverResource, mapResource } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import { hasPosition, type LiveRecord, getPosition } from '@app/services/live/live-record';
import type { BoundMap } from '@app/services/maps/bound-map';
import { projectedRadius, parseBounds } from '@app/services/maps/geometry';
import type { Position } from '@app/services/phone/position';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { TripKind } from '../../route/trip';
import { getSchoolIds } from '../../school';
import { StudentTrips, TripTree } from '../student';
import { refusalOptions } from '../student-answers';
import { studentDetailsResource, createNamedChoices, nameIn } from '../student-choices';

/** Form to choose a student's bus trips: the trip, route and stop in each direction. */
@Component({
  selector: 'app-add-route',
  imports: [ResourceStatusComponent, IonButton, MapComponent, MapSearchComponent, recordParts],
  template: `
    <app-record-form popup size="large" [heading]="'Bus trips for ' + name()" [record]="trips">
      <div class="ways">
        @for (way of ways; track way.kind) {
          <app-choice-field [label]="way.name + ' trip'" [choices]="way.trips" [formField]="way.trip" />
          <app-choice-field
            [label]="way.name + ' route'"
            [choices]="way.routes"
            [dependsOn]="way.trip"
            [formField]="way.route"
          />
          <app-choice-field
            [label]="way.name + ' stop'"
            [choices]="way.stops.ids"
            [textOf]="way.stops.nameOf"
            [dependsOn]="way.route"
            [formField]="way.stop"
          />
          <ion-button class="tool destructive" fill="outline" [disabled]="!way.stored()" (click)="remove(way)">
            Remove {{ way.name.toLowerCase() }}
          </ion-button>
        }
      </div>
      <div below class="tools">
        <app-map-search (typed)="map()?.setCenter($event)" (found)="map()?.setCenter($event)" />
        <label class="tick">
          Circle of
          <input #metres inputmode="numeric" [value]="range()" (change)="resize(metres)" />
          metres
        </label>
        <label class="tick">
          <input #marks type="checkbox" (change)="marksPlaces.set(marks.checked)" />
          Mark a place
        </label>
      </div>
      <p below role="status">{{ note() }}</p>
      @if (fence.failed()) {
        <app-resource-status below failureMessage="The place of the stop could not be loaded." [resource]="fence" />
      }
      <app-map
        below
        tilesOnly
        [start]="start"
        [pickable]="marksPlaces()"
        (ready)="map.set($event)"
        (pick)="centre.set($event)"
      />
    </app-record-form>
  `,
  styleUrl: './add-route.component.css',
})
export class AddRouteComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly questions = inject(Questions);
  private readonly server = inject(Server);
  private readonly schoolIds = getSchoolIds(inject(Session).user());

  /** Id of the student. */
  readonly value = input.required<string>();

  /** Initial centre of the map: the position of one of the school's buses, or a fixed position if none is known. */
  protected readonly start = startOf(inject(LiveFleet).records().find(hasPosition));

  private readonly tree = serverResource(
    () =>
      this.server
        .loadRecord<Partial<TripTree>>(get('/student/route/details', this.schoolIds))
        .pipe(map(tree => tree && { PickUp: tree.PickUp ?? {}, Drop: tree.Drop ?? {} })),
    { PickUp: {}, Drop: {} },
  );
  private readonly details = studentDetailsResource(this.value);
  private readonly stored = mapResource(this.details, details => details?.routeinfo);
  protected readonly name = nameIn(this.details);

  protected readonly trips = recordForm({
    record: this.stored,
    waitFor: this.tree,
    defaults: (): StudentTrips => ({
      pickupTrip: '',
      pickupRoute: '',
      pickupStop: '',
      dropTrip: '',
      dropRoute: '',
      dropStop: '',
    }),
    optional: 'all',
    beforeSaving: trips => this.isWhole(trips),
    // The server finds the route and trip by the stop.
    request: ({ pickupStop, dropStop }) =>
      post('/student/config/studentroute', {
        stin: this.value(),
        pickupId: pickupStop,
        dropIp: dropStop,
        geoloc: '',
      }),
    successResponse: { success: 'Student Details Route Info Updated sucessfully' },
    ...refusalOptions,
    safeToRepeat: true,
  });

  protected readonly ways = [
    this.way('PickUp', 'Pick-up', ['pickupTrip', 'pickupRoute', 'pickupStop']),
    this.way('Drop', 'Drop', ['dropTrip', 'dropRoute', 'dropStop']),
  ];

  /**
   * Id of the stop to show on the map: the one selected last. At first, this is the drop stop, or the pick-up stop if
   * there is none.
   */
  private readonly stop = linkedSignal<StudentTrips, string>({
    source: () => this.trips.entries().value(),
    computation: ({ pickupStop, dropStop }, before) => {
      if (!before?.value) return dropStop || pickupStop;
      const changed = [
        pickupStop !== before.source.pickupStop && pickupStop,
        dropStop !== before.source.dropStop && dropStop,
      ];
      return changed.find(stop => !!stop) || before.value;
    },
  });
  protected readonly fence = serverResource(() => {
    const routeid = this.stop();
    const request = get('/student/getstudent/geofence', { routeid });
    return routeid ? this.server.loadRecord<{ latlng?: string | null }>(request) : undefined;
  }, undefined);
  private readonly circle = computed(() => {
    const latlng = this.fence.value()?.latlng ?? '';
    // Stops that were recorded by drivers have a position but no circle.
    const centre = parsePosition(latlng);
    return centre ? { centre, radius: 0 } : parseBounds(latlng);
  });

  protected readonly map = signal<BoundMap | undefined>(undefined);
  protected readonly centre = linkedSignal(() => this.circle()?.centre);
  protected readonly range = linkedSignal<number | undefined, number>({
    source: () => this.circle()?.radius,
    computation: (radius, before) => radius ?? (before?.value || 500),
  });
  protected readonly marksPlaces = signal(false);

  protected readonly note = computed(() => {
    if (this.marksPlaces()) return 'Tap the map to see what is near a place. The place is not saved.';
    if (this.circle() && this.range() !== this.circle()!.radius)
      return 'This circle is only a preview. It is not saved.';
    return this.fence.loaded() && !this.circle() ? 'This stop is not on the map yet.' : '';
  });

  constructor() {
    effect(() => {
      const map = this.map();
      if (map) this.draw(map);
    });
    effect(() => {
      if (this.circle()) this.map()?.fitBounds(2);
    });
  }

  /** Applies the entered radius. If it is invalid, the field shows the current radius again. */
  protected resize(field: HTMLInputElement) {
    const metres = Number(toNumberText(field.value));
    if (metres >= 1) this.range.set(metres);
    field.value = String(this.range());
  }

  private async isWhole(trips: StudentTrips) {
    const problem = problemOf(trips);
    if (problem) void this.dialogs.showConfirm(problem);
    return !problem;
  }

  protected async remove({ kind, stored, fields }: ReturnType<AddRouteComponent['way']>) {
    const message = `Are you sure you want to Delete ${kind}?`;
    if (!(await this.questions.ask({ header: 'Confirm', message, isDestructive: true }))) return;
    const request = get('/student/delete/studenttrip', { stin: this.value(), tripid: stored(), trip: kind });
    const done = 'Successfully Deleted';
    if (
      !(await this.serverActions.submit(request, {
        successResponse: { [done]: `${kind} ${done}` },
        safeToRepeat: true,
      }))
    )
      return;
    stored.set('');
    for (const field of fields) field().value.set('');
  }

  private draw(map: BoundMap) {
    const [centre, range] = [this.centre(), this.range()];
    map.clearLayers([1, 2]);
    if (!centre) return;
    map.addMarker(centre, 'studentroute', 'assets/vtstrackhisIcon/Idle.svg');
    if (range > 0) map.createCircle(centre, projectedRadius(centre.lat, range), '');
  }

  /** Returns the fields of one direction. The choices of each field depend on the field before it. */
  private way(kind: TripKind, name: string, keys: (keyof StudentTrips)[]) {
    const fields = keys.map(key => this.trips.entries[key]);
    const [trip, route, stop] = fields;
    const routesOf = (tree: TripTree) => tree[kind][trip().value()] ?? {};
    const stops = mapResource(this.tree, tree => routesOf(tree)[route().value()] ?? []);
    return {
      kind,
      name,
      fields,
      trip,
      route,
      stop,
      trips: mapResource(this.tree, tree => Object.keys(tree[kind])),
      routes: mapResource(this.tree, tree => Object.keys(routesOf(tree))),
      stops: createNamedChoices(stops, ({ stopPointId, stopName }) => [stopPointId, stopName]),
      stored: linkedSignal(() => this.stored.value()?.[keys[2]] ?? ''),
    };
  }
}

const startOf = (bus?: LiveRecord): Position =>
  bus ? getPosition(bus) : { lat: 13.065274398613948, lng: 80.26600974342504 };

/** Returns an error message if no direction is filled in, or if one is incomplete. */
function problemOf({ pickupTrip, pickupRoute, pickupStop, dropTrip, dropRoute, dropStop }: StudentTrips) {
  if (!pickupTrip && !dropTrip) return 'Please Select Pickup or Drop Vehicle';
  if (pickupTrip && !pickupRoute) return 'Please Select Pickup Route';
  if (pickupTrip && !pickupStop) return 'Please Select Pickup Stop';
  if (dropTrip && !dropRoute) return 'Please Select Drop Route';
  return dropTrip && !dropStop && 'Please Select Drop Stop';
}
