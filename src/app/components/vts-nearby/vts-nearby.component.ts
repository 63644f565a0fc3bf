import {
  afterRenderEffect,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { MapComponent } from '@app/blocks/map/map.component';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { drawingLayer, markerLayer } from '@app/services/maps/map-layers';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { LiveFleet } from '@app/services/live/live-fleet';
import { hasPosition, type LiveRecord, getPosition } from '@app/services/live/live-record';
import { buildVehicleMarker } from '@app/services/live/vehicle-marker';
import { getVehicleImagePath } from '@app/services/live/vehicle-outlines';
import type { BoundMap } from '@app/services/maps/bound-map';
import { calculateKilometres } from '@app/services/maps/geometry';
import type { Position } from '@app/services/phone/position';
import { formatStatus } from '../vehicle-card/vehicle-readings';

interface NearbyVehicle {
  vehicle: LiveRecord;
  /** Kilometres from the centre of the search, rounded up. */
  distance: number;
}

/** How many vehicles to list before the user scrolls. */
const initialListLength = 30;

/** Finds vehicles near the selected one, and links to lists of nearby places, such as fuel stations. */
@Component({
  selector: 'app-vts-nearby',
  imports: [IonButton, MapComponent, RouterLink, ScrollEndComponent],
  templateUrl: './vts-nearby.component.html',
  styleUrl: './vts-nearby.component.css',
})
export class VtsNearbyComponent {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly fleet = inject(LiveFleet);

  /** The vehicle selected in the grid. If it isn't set, we use the last vehicle that the user selected. */
  readonly gridLiveChange = input<LiveRecord>();

  private readonly vehicle = computed(() => this.gridLiveChange() ?? this.selectedVehicle.record());
  private readonly vin = computed(() => this.vehicle()?.vin);
  /**
   * The selected vehicle's position, which the map shows until the user searches. It only updates when the user selects
   * another vehicle, not when the current one moves.
   */
  protected readonly centre = computed(() => {
    this.vin();
    const vehicle = untracked(this.vehicle);
    return vehicle && hasPosition(vehicle) ? getPosition(vehicle) : undefined;
  });

  protected readonly typeSelector = [5, 10, 20, 40, 100, 250];
  /** Search radius in kilometres. */
  protected readonly range = signal(5);
  protected readonly stationTypes = ['Fuel', 'Vehicle Repair', 'Police Station'];

  protected readonly formatStatus = formatStatus;
  protected readonly getVehiclePicture = ({ icon, status }: LiveRecord) => getVehicleImagePath(icon, status);

  protected readonly map = signal<BoundMap | undefined>(undefined);
  /** Nearest first. `undefined` until the user has started a search for the selected vehicle. */
  protected readonly nearbyVehicles = linkedSignal<unknown, NearbyVehicle[] | undefined>({
    source: this.vin,
    computation: () => undefined,
  });
  /** How many vehicles to list. Grows as the user scrolls. */
  protected readonly shownCount = signal(initialListLength);

  constructor() {
    inject(FleetSnapshot).pollWhenSilent();
    effect(() => {
      const map = this.map();
      const centre = this.centre();
      if (map) showOnlyCentre(map, centre);
    });
    // The map shrinks when the list of vehicles appears, so wait until then to zoom to the markers.
    afterRenderEffect(() => {
      if (this.nearbyVehicles()) untracked(this.map)?.fitBounds(markerLayer);
    });
  }

  /**
   * Shows the vehicles in range on the map, and all except the selected one in the list. They stay where they are until
   * the next search.
   */
  protected showNearByVehicle() {
    const map = this.map();
    const centralVehicle = this.fleet.getRecord(this.vin() ?? '') ?? this.vehicle();
    if (!map || !centralVehicle || !hasPosition(centralVehicle)) return;

    const centre = getPosition(centralVehicle);
    const vehiclesInRange = this.fleet
      .records()
      .filter(hasPosition)
      .map(vehicle => ({ vehicle, distance: Math.ceil(calculateKilometres(centre, getPosition(vehicle))) }))
      .filter(({ distance }) => distance <= this.range());
    showOnlyCentre(map, centre);
    map.addClusteringMarkers(
      vehiclesInRange.map(({ vehicle }) => getPosition(vehicle)),
      vehiclesInRange.map(({ vehicle }) => buildVehicleMarker(vehicle, this.getVehiclePicture(vehicle))),
    );

    const otherVehicles = vehiclesInRange.filter(({ vehicle }) => vehicle.vin !== this.vin());
    this.nearbyVehicles.set(otherVehicles.sort((a, b) => a.distance - b.distance));
    this.shownCount.set(initialListLength);
  }
}

/** Clears the map, then marks the centre of the search, if there is one. */
function showOnlyCentre(map: BoundMap, centre?: Position) {
  map.clearLayers([markerLayer, drawingLayer]);
  map.clearClusteringMarkers([markerLayer]);
  if (centre) map.addMarker(centre, 'nearBy', 'assets/vtstrackhisIcon/Idle.svg');
}
