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
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { LiveFleet } from '@app/services/live/live-fleet';
import { hasPosition, type LiveRecord, positionOf } from '@app/services/live/live-record';
import { vehicleMarker } from '@app/services/live/vehicle-marker';
import { vehiclePicture } from '@app/services/live/vehicle-outlines';
import type { BoundMap } from '@app/services/maps/bound-map';
import { arcKilometres } from '@app/services/maps/geometry';
import type { Position } from '@app/services/phone/position';
import { statusWord } from '../vehicle-card/vehicle-readings';

interface NearbyVehicle {
  vehicle: LiveRecord;
  /** Whole kilometres, rounded up. */
  distance: number;
}

/** Finds the vehicles and places around the chosen vehicle, as they stood when it was chosen. */
@Component({
  selector: 'app-vts-nearby',
  imports: [IonButton, MapComponent, RouterLink, ScrollEndComponent],
  templateUrl: './vts-nearby.component.html',
  styleUrl: './vts-nearby.component.css',
})
export class VtsNearbyComponent {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly fleet = inject(LiveFleet);

  /** The vehicle chosen in the grid; elsewhere it is the one chosen last. */
  readonly gridLiveChange = input<LiveRecord>();

  private readonly vin = computed(() => (this.gridLiveChange() ?? this.selectedVehicle.record())?.vin);
  /** Where it was when it was chosen; what it reports later changes nothing here. */
  protected readonly centre = computed(() => {
    this.vin();
    const vehicle = untracked(() => this.gridLiveChange() ?? this.selectedVehicle.record());
    return vehicle && hasPosition(vehicle) ? positionOf(vehicle) : undefined;
  });
  private readonly vehicles = computed(() => {
    const known = this.fleet.loaded() ? untracked(this.fleet.records) : [];
    return known.filter(hasPosition);
  });

  protected readonly typeSelector = [5, 10, 20, 40, 100, 250];
  protected readonly range = signal(5);
  protected readonly places = ['Fuel', 'Vehicle Repair', 'Police Station'];

  protected readonly statusWord = statusWord;
  protected readonly pictureOf = ({ icon, status }: LiveRecord) => vehiclePicture(icon, status);

  protected readonly map = signal<BoundMap | undefined>(undefined);
  /** The nearest first; nothing before the user has asked. */
  protected readonly shown = linkedSignal<unknown, NearbyVehicle[] | undefined>({
    source: this.centre,
    computation: () => undefined,
  });
  protected readonly count = signal(step);

  constructor() {
    inject(FleetSnapshot).pollWhenSilent();
    effect(() => {
      const [map, centre] = [this.map(), this.centre()];
      if (map) mark(map, centre);
    });
    // The list takes its room from the map.
    afterRenderEffect(() => this.shown() && untracked(this.map)?.fitBounds(1));
  }

  protected showNearByVehicle() {
    const [map, centre] = [this.map(), this.centre()];
    if (!map || !centre) return;
    const shown = this.vehicles()
      .map(vehicle => ({ vehicle, distance: Math.ceil(arcKilometres(centre, positionOf(vehicle))) }))
      .filter(({ distance }) => distance <= this.range());
    mark(map, centre);
    map.addClusteringMarkers(
      shown.map(({ vehicle }) => positionOf(vehicle)),
      shown.map(({ vehicle }) => vehicleMarker(vehicle, this.pictureOf(vehicle))),
    );
    this.count.set(step);
    this.shown.set(shown.filter(({ vehicle }) => vehicle.vin !== this.vin()).sort((a, b) => a.distance - b.distance));
  }
}

const step = 30;

function mark(map: BoundMap, centre?: Position) {
  map.clearLayers([1, 2]);
  map.clearClusteringMarkers([1]);
  if (centre) map.addMarker(centre, 'nearBy', 'assets/vtstrackhisIcon/Idle.svg');
}
