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
import { hasPosition, getPosition } from '@app/services/live/live-record';
import type { BoundMap } from '@app/services/maps/bound-map';
import { toProjectedRadius, parseBounds } from '@app/services/maps/geometry';
import { drawingLayer, markerLayer } from '@app/services/maps/map-layers';
import type { Position } from '@app/services/phone/position';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { TripKind } from '../../route/trip';
import { getSchoolIds } from '../../school';
import { StudentTrips, TripTree } from '../student';
import { refusalOptions } from '../refusal-options';
import { studentDetailsResource, createNamedChoices, getStudentName } from '../student-choices';

/** The server expects this key, even though it's always empty. */
const emptyRequiredKeys = { geoloc: '' };

/** Initial centre of the map if we don't know where any of the school's buses are. */
const defaultCentre: Position = { lat: 13.065274398613948, lng: 80.26600974342504 };

/** Default radius of the circle on the map, in metres. */
const defaultRadius = 500;

/** Form for choosing a student's bus trips: the trip, route and stop in each direction. */
@Component({
  selector: 'app-add-route',
  imports: [ResourceStatusComponent, IonButton, MapComponent, MapSearchComponent, recordParts],
  template: `
    <app-record-form popup size="large" [heading]="'Bus trips for ' + name()" [record]="tripsForm">
      <div class="directions">
        @for (direction of directions; track direction.tripKind) {
          <app-choice-field
            [label]="direction.label + ' trip'"
            [choices]="direction.tripNames"
            [formField]="direction.tripField"
          />
          <app-choice-field
            [label]="direction.label + ' route'"
            [choices]="direction.routeNames"
            [dependsOn]="direction.tripField"
            [formField]="direction.routeField"
          />
          <app-choice-field
            [label]="direction.label + ' stop'"
            [choices]="direction.stops.ids"
            [textOf]="direction.stops.getName"
            [dependsOn]="direction.routeField"
            [formField]="direction.stopField"
          />
          <ion-button
            class="tool destructive"
            fill="outline"
            [disabled]="!direction.storedStopId()"
            (click)="removeTrip(direction)"
          >
            Remove {{ direction.label.toLowerCase() }}
          </ion-button>
        }
      </div>
      <div below class="tools">
        <app-map-search (positionTyped)="map()?.setCenter($event)" (placeFound)="map()?.setCenter($event)" />
        <label class="tick">
          Circle of
          <input #radiusField inputmode="numeric" [value]="range()" (change)="applyRadius(radiusField)" />
          metres
        </label>
        <label class="tick">
          <input #markBox type="checkbox" (change)="canMarkPlace.set(markBox.checked)" />
          Mark a place
        </label>
      </div>
      <p below role="status">{{ mapHint() }}</p>
      @if (stopZone.failed()) {
        <app-resource-status below failureMessage="The place of the stop could not be loaded." [resource]="stopZone" />
      }
      <app-map
        below
        tilesOnly
        [start]="initialCentre"
        [pickable]="canMarkPlace()"
        (ready)="map.set($event)"
        (pick)="markedPosition.set($event)"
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

  /** The student's ID. */
  readonly value = input.required<string>();

  private readonly busWithPosition = inject(LiveFleet).records().find(hasPosition);
  protected readonly initialCentre = this.busWithPosition ? getPosition(this.busWithPosition) : defaultCentre;

  private readonly tripTree = serverResource(
    () =>
      this.server
        .loadRecord<Partial<TripTree>>(get('/student/route/details', this.schoolIds))
        .pipe(map(tree => tree && { PickUp: tree.PickUp ?? {}, Drop: tree.Drop ?? {} })),
    { PickUp: {}, Drop: {} },
  );
  private readonly details = studentDetailsResource(this.value);
  private readonly storedTrips = mapResource(this.details, details => details?.routeinfo);
  protected readonly name = computed(() => getStudentName(this.details.value()));

  protected readonly tripsForm = recordForm({
    editedRecord: this.storedTrips,
    waitFor: this.tripTree,
    defaults: (): StudentTrips => ({
      pickupTrip: '',
      pickupRoute: '',
      pickupStop: '',
      dropTrip: '',
      dropRoute: '',
      dropStop: '',
    }),
    optionalFields: 'all',
    beforeSaving: async trips => {
      const error = findTripError(trips);
      if (error) void this.dialogs.showAlert(error);
      return !error;
    },
    // We only send the stops, because each stop belongs to a single route and trip.
    request: ({ pickupStop, dropStop }) => {
      const studentId = this.value();
      // `dropIp` is the server's spelling.
      const stopIds = { pickupId: pickupStop, dropIp: dropStop };
      return post('/student/config/studentroute', { stin: studentId, ...stopIds, ...emptyRequiredKeys });
    },
    successResponse: { success: 'Student Details Route Info Updated sucessfully' },
    ...refusalOptions,
    isIdempotent: true,
  });

  protected readonly directions = [
    this.createDirectionFields('PickUp', 'Pick-up', { trip: 'pickupTrip', route: 'pickupRoute', stop: 'pickupStop' }),
    this.createDirectionFields('Drop', 'Drop', { trip: 'dropTrip', route: 'dropRoute', stop: 'dropStop' }),
  ];

  /**
   * ID of the stop to show on the map: the one that the user picked last. Initially, it's the drop stop or, if there
   * isn't one, the pick-up stop.
   */
  private readonly shownStopId = linkedSignal<StudentTrips, string>({
    source: () => this.tripsForm.entries().value(),
    computation: ({ pickupStop, dropStop }, previous) => {
      if (!previous?.value) return dropStop || pickupStop;
      const isPickupStopNew = pickupStop !== previous.source.pickupStop;
      if (pickupStop && isPickupStopNew) return pickupStop;
      const isDropStopNew = dropStop !== previous.source.dropStop;
      if (dropStop && isDropStopNew) return dropStop;
      return previous.value;
    },
  });
  protected readonly stopZone = serverResource(() => {
    const stopId = this.shownStopId();
    if (!stopId) return undefined;
    return this.server.loadRecord<{ latlng?: string | null }>(get('/student/getstudent/geofence', { routeid: stopId }));
  }, undefined);
  private readonly storedCircle = computed(() => {
    const latlng = this.stopZone.value()?.latlng ?? '';
    // Stops that were recorded by drivers have a position but no circle.
    const position = parsePosition(latlng);
    return position ? { centre: position, radius: 0 } : parseBounds(latlng);
  });

  protected readonly map = signal<BoundMap | undefined>(undefined);
  /** Centre of the circle on the map: the stop's position, until the user marks another place. */
  protected readonly markedPosition = linkedSignal(() => this.storedCircle()?.centre);
  /** Radius of the circle around the marked position, in metres. */
  protected readonly range = linkedSignal<number | undefined, number>({
    source: () => this.storedCircle()?.radius,
    computation: (storedRadius, previous) => storedRadius ?? (previous?.value || defaultRadius),
  });
  protected readonly canMarkPlace = signal(false);

  protected readonly mapHint = computed(() => {
    if (this.canMarkPlace()) return 'Tap the map to see what is near a place. The place is not saved.';
    const storedCircle = this.storedCircle();
    if (!storedCircle) return this.stopZone.loaded() ? 'This stop is not on the map yet.' : '';
    const isRadiusChanged = this.range() !== storedCircle.radius;
    return isRadiusChanged ? 'This circle is only a preview. It is not saved.' : '';
  });

  constructor() {
    effect(() => {
      const map = this.map();
      if (map) this.drawCircle(map);
    });
    effect(() => {
      if (this.storedCircle()) this.map()?.fitBounds(drawingLayer);
    });
  }

  /** Applies the radius that the user entered. If it's invalid, the field goes back to the current radius. */
  protected applyRadius(field: HTMLInputElement) {
    const metres = Number(toNumberText(field.value));
    if (metres >= 1) this.range.set(metres);
    field.value = String(this.range());
  }

  /** Removes the student's stored pick-up or drop trip, after asking for confirmation. */
  protected async removeTrip({ tripKind, storedStopId, tripField, routeField, stopField }: DirectionFields) {
    const message = `Are you sure you want to Delete ${tripKind}?`;
    if (!(await this.questions.ask({ header: 'Confirm', message, isDestructive: true }))) return;

    const isRemoved = await this.serverActions.submit(this.buildRemovalRequest(tripKind, storedStopId()), {
      successResponse: { 'Successfully Deleted': `${tripKind} Successfully Deleted` },
      isIdempotent: true,
    });
    if (!isRemoved) return;

    storedStopId.set('');
    for (const field of [tripField, routeField, stopField]) field().value.set('');
  }

  private buildRemovalRequest(tripKind: TripKind, stopId: string) {
    const studentId = this.value();
    // Despite its name, `tripid` is the ID of the stop, which is how the server identifies the trip.
    return get('/student/delete/studenttrip', { stin: studentId, tripid: stopId, trip: tripKind });
  }

  private drawCircle(map: BoundMap) {
    const position = this.markedPosition();
    const radius = this.range();
    map.clearLayers([markerLayer, drawingLayer]);
    if (!position) return;
    map.addMarker(position, 'studentroute', 'assets/vtstrackhisIcon/Idle.svg');
    if (radius > 0) map.createCircle(position, toProjectedRadius(position.lat, radius), '');
  }

  /**
   * Returns the trip, route and stop fields for one direction, along with their choices. The available routes depend on
   * the selected trip, and the stops on the selected route.
   */
  private createDirectionFields(
    tripKind: TripKind,
    label: string,
    fieldNames: Record<'trip' | 'route' | 'stop', keyof StudentTrips>,
  ) {
    const { entries } = this.tripsForm;
    const tripField = entries[fieldNames.trip];
    const routeField = entries[fieldNames.route];
    const stopField = entries[fieldNames.stop];

    const tripsByName = mapResource(this.tripTree, tree => tree[tripKind]);
    const routesByName = mapResource(tripsByName, trips => trips[tripField().value()] ?? {});
    const stops = mapResource(routesByName, routes => routes[routeField().value()] ?? []);

    return {
      tripKind,
      label,
      tripField,
      routeField,
      stopField,
      tripNames: mapResource(tripsByName, Object.keys),
      routeNames: mapResource(routesByName, Object.keys),
      stops: createNamedChoices(stops, ({ stopPointId, stopName }) => ({ id: stopPointId, name: stopName })),
      /** Writable so that `removeTrip` can clear it. */
      storedStopId: linkedSignal(() => this.storedTrips.value()?.[fieldNames.stop] ?? ''),
    };
  }
}

type DirectionFields = ReturnType<AddRouteComponent['createDirectionFields']>;

/** Returns an error message if the user hasn't selected any trip, or if a selected trip lacks its route or stop. */
function findTripError({ pickupTrip, pickupRoute, pickupStop, dropTrip, dropRoute, dropStop }: StudentTrips) {
  if (!pickupTrip && !dropTrip) return 'Please Select Pickup or Drop Vehicle';
  if (pickupTrip && !pickupRoute) return 'Please Select Pickup Route';
  if (pickupTrip && !pickupStop) return 'Please Select Pickup Stop';
  if (dropTrip && !dropRoute) return 'Please Select Drop Route';
  if (dropTrip && !dropStop) return 'Please Select Drop Stop';
  return undefined;
}
