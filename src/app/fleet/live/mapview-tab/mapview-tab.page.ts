import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { MapComponent } from '@app/blocks/map/map.component';
import { PageSearchComponent } from '@app/blocks/page-search/page-search.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { GridCardWebsiteComponent } from '@app/components/grid-card-website/grid-card-website.component';
import { SearchPipe } from '@app/services/filters/search.pipes';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { LiveFleet } from '@app/services/live/live-fleet';
import { hasPosition, LiveRecord } from '@app/services/live/live-record';
import { buildVehicleMarker } from '@app/services/live/vehicle-marker';
import {
  buildSelectedVehicleIcon,
  getLiveTrackIcon,
  getVehicleOutline,
  statusColor,
  vehicleStatuses,
} from '@app/services/live/vehicle-outlines';
import type { ClusterMarker } from '@app/services/maps/auth-map.service';
import type { BoundMap } from '@app/services/maps/bound-map';
import { Session } from '@app/services/session/session';
import { VehicleActions } from '../gridview-tab/vehicle-actions';

const markerLayer = 1;

/**
 * Marker ID for the selected vehicle. The tile map doesn't recentre on markers with this ID, so it stays put when the
 * user clicks a vehicle.
 */
const selectedMarkerId = 'livetrack';

/**
 * Shows the vehicles on a map. Their positions don't follow the live messages, but a new search updates them. Clicking
 * a marker, or a search with a single result, shows the vehicle's card.
 */
@Component({
  selector: 'app-mapview-tab',
  imports: [GridCardWebsiteComponent, IonIcon, MapComponent, PageComponent, PageSearchComponent],
  template: `
    <app-page heading="Map view" fills>
      <app-page-search
        bar
        label="Search by plate"
        autocapitalize="characters"
        [text]="searchInput()"
        (textChange)="searchVehicle($event)"
      />
      <app-map cluster (ready)="map.set($event)" (markerClick)="selectVehicle($event)" />
      <ul aria-label="Status colours">
        @for (status of statuses; track status) {
          <li><i [style.background]="colours[status]"></i>{{ status.replaceAll('_', ' ') }}</li>
        }
      </ul>
      @if (!areVehiclesLoaded()) {
        <p role="status">
          @if (snapshot.failed()) {
            The server did not answer. Trying again …
          } @else {
            Loading vehicles …
          }
        </p>
      } @else if (isEmpty()) {
        <p role="status">No vehicles to show</p>
      }
      @if (clickMarker(); as vehicle) {
        <div>
          <app-grid-card-website pageName="mapview" role="status" [commonData]="vehicle" />
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="'Open ' + vehicle.plateNo"
            (click)="actions.showVehicle(vehicle)"
          >
            <ion-icon name="chevron-forward-outline" aria-hidden="true" />
          </button>
        </div>
      }
    </app-page>
  `,
  styleUrl: './mapview-tab.page.css',
})
export class MapviewTabPage {
  private readonly searchPipe = new SearchPipe();
  protected readonly actions = inject(VehicleActions);
  private readonly fleet = inject(LiveFleet);
  private readonly session = inject(Session);
  protected readonly snapshot = inject(FleetSnapshot);

  /** "Vin" for the vehicles that the grid last showed. Any other value means the whole fleet. */
  readonly type = input.required<string>();

  protected readonly map = signal<BoundMap | undefined>(undefined);
  protected readonly searchInput = signal('');
  protected readonly clickMarker = signal<LiveRecord | undefined>(undefined);
  protected readonly isEmpty = signal(false);
  protected readonly statuses = vehicleStatuses;
  protected readonly colours = statusColor;

  /** The text that the user last searched for. Clicking a marker changes `searchInput`, but not this. */
  private readonly searchedPlateNo = signal<string | undefined>(undefined);
  /** Whether the vehicles to draw have loaded. If they come from the grid, they're already in the session. */
  protected readonly areVehiclesLoaded = computed(() => this.type() === 'Vin' || this.fleet.loaded());

  constructor() {
    this.snapshot.pollWhenSilent();
    effect(() => {
      if (this.type() !== 'Vin') this.session.write('statusChanger', 'All');
    });
    effect(() => {
      const map = this.map();
      const plateNo = this.searchedPlateNo();
      if (!map || !this.areVehiclesLoaded()) return;
      // Untracked, so that live messages don't redraw the markers.
      untracked(() => this.drawVehicles(map, this.findVehicles(plateNo)));
    });
    effect(() => {
      const map = this.map();
      const vehicle = this.clickMarker();
      map?.removeMarkersById(selectedMarkerId);
      if (!map || !vehicle || !hasPosition(vehicle)) return;
      const { latitude: lat, longitude: lng, status, icon, plateNo } = vehicle;
      const markerIcon = buildSelectedVehicleIcon(statusColor[status], getVehicleOutline(icon), plateNo);
      map.addMarker({ lat, lng }, selectedMarkerId, markerIcon);
    });
  }

  protected searchVehicle(plateNo: string) {
    this.searchInput.set(plateNo);
    this.searchedPlateNo.set(plateNo);
    const foundVehicles = this.searchPipe.transform(this.fleet.records(), plateNo);
    this.clickMarker.set(foundVehicles.length === 1 ? foundVehicles[0] : undefined);
  }

  protected selectVehicle({ plateNo, data }: ClusterMarker) {
    this.searchInput.set(plateNo);
    this.clickMarker.set(data as LiveRecord);
  }

  /** Returns the vehicles to draw. A search always covers the whole fleet. */
  private findVehicles(searchedPlateNo?: string) {
    if (searchedPlateNo !== undefined) return this.searchPipe.transform(this.fleet.records(), searchedPlateNo);
    const vehicles = this.type() === 'Vin' ? (this.session.getData('gridData') ?? []) : this.fleet.records();
    const hasReported = ({ status }: LiveRecord) => status !== 'Yet_to_transmit';
    return vehicles.filter(hasReported);
  }

  private drawVehicles(map: BoundMap, vehicles: LiveRecord[]) {
    // Leave out vehicles without a position. Servers may send 0,0 for them, and the map would zoom out to include the
    // Gulf of Guinea.
    const locatedVehicles = vehicles.filter(hasPosition);
    const positions = locatedVehicles.map(({ latitude: lat, longitude: lng }) => ({ lat, lng }));
    const markers = locatedVehicles.map(vehicle => buildVehicleMarker(vehicle, buildMarkerIcon(vehicle)));
    map.clearClusteringMarkers([markerLayer]);
    map.addClusteringMarkers(positions, markers);
    map.fitBoundsForCluster();
    this.isEmpty.set(!locatedVehicles.length);
  }
}

const buildMarkerIcon = ({ status, icon }: LiveRecord) =>
  getLiveTrackIcon(statusColor[status], getVehicleOutline(icon));
