import { Component, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { MapComponent } from '@app/blocks/map/map.component';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { LiveFleet } from '@app/services/live/live-fleet';
import { hasPosition, getPosition } from '@app/services/live/live-record';
import type { BoundMap } from '@app/services/maps/bound-map';
import { getCurrentPosition, type Position } from '@app/services/phone/position';
import { Session } from '@app/services/session/session';
import { MapSearchComponent } from '@app/components/map-search/map-search.component';
import { parsePosition } from '@app/components/map-search/parse-position';
import { drawingLayer, markerLayer } from '@app/services/maps/map-layers';

const markerId = 'LatLngPicker';
const markerIcon = 'assets/vtstrackhisIcon/Idle.svg';

/**
 * Popup for picking a location, and a zone around it, by tapping a map. Open it with `LocationPicker`, which reads the
 * result from the `Session`.
 */
@Component({
  selector: 'app-lat-long-map-picker',
  imports: [IonButton, MapComponent, MapSearchComponent, PopupComponent],
  template: `
    <app-popup size="large" heading="Choose a place">
      <app-map-search #search (positionTyped)="showSearchResult($event)" (placeFound)="showSearchResult($event)" />
      <app-map
        tilesOnly
        pickable
        (ready)="showInitialPosition($event)"
        (pick)="search.cancel(); pickPosition($event)"
      />
      <p aria-live="polite">
        @if (markedPosition(); as position) {
          <span>{{ position.lat.toFixed(2) }}, {{ position.lng.toFixed(2) }}</span>
        }
        @if (!isPicked()) {
          Tap the map to choose a place.
        }
      </p>
      <ion-button foot [fill]="isPicked() ? 'solid' : 'outline'" (click)="close()">
        {{ isPicked() ? 'Use this place' : 'Back' }}
      </ion-button>
    </app-popup>
  `,
  styleUrl: './lat-long-map-picker.page.css',
})
export class LatLongMapPickerPage {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly fleet = inject(LiveFleet);
  private readonly popup = inject(Popup);
  private readonly session = inject(Session);

  /**
   * Where to put the marker at first: "latitude,longitude", or a zone in the servers' format, which starts with its
   * centre. If this is empty or invalid, we suggest the user's current position.
   */
  readonly currentLocation = input('');

  protected readonly markedPosition = signal<Position | undefined>(undefined);
  protected readonly isPicked = signal(false);
  private hasSearched = false;

  protected map?: BoundMap;

  protected async showInitialPosition(map: BoundMap) {
    this.map = map;
    const [centreOfZone] = this.currentLocation().split('|');
    const storedPosition = parsePosition(centreOfZone);
    if (storedPosition) this.markPosition(map, storedPosition);
    else await this.suggestPhonePosition(map);
  }

  /**
   * Marks the user's current position and draws a zone around it, unless they pick or search for a place first, or we
   * can't get the position. In the meantime, the map is centred on a vehicle if we know where one is.
   */
  private async suggestPhonePosition(map: BoundMap) {
    const vehicles = [this.selectedVehicle.liveRecord(), ...this.fleet.records()];
    const locatedVehicle = vehicles.find(vehicle => vehicle && hasPosition(vehicle));
    if (locatedVehicle) map.setCenter(getPosition(locatedVehicle));

    const phonePosition = await getCurrentPosition().catch(() => undefined);
    if (!phonePosition || this.isPicked() || this.hasSearched) return;
    this.markPosition(map, phonePosition);
    drawZone(map, phonePosition);
    map.fitBounds(drawingLayer);
  }

  /**
   * Moves the map to a search result, where the user still has to pick a place. Discards any earlier pick, because "Use
   * this place" would seem to mean the search result.
   */
  protected showSearchResult(position: Position) {
    this.hasSearched = true;
    this.map?.setCenter(position);
    if (!this.isPicked()) return;
    this.isPicked.set(false);
    this.markedPosition.set(undefined);
    this.map!.clearLayers([markerLayer, drawingLayer]);
    this.session.remove('mapLocationPicker');
  }

  protected pickPosition(position: Position) {
    const map = this.map!;
    map.clearLayers([markerLayer, drawingLayer]);
    this.isPicked.set(true);
    this.markPosition(map, position);
    drawZone(map, position);
    this.session.write('mapLocationPicker', `${position.lat},${position.lng}`);
    this.session.write('latLongPickerGeoFence', map.circleGeoZone());
  }

  protected async close() {
    const zone = this.map?.circleGeoZone();
    if (zone) this.session.write('latLongPickerGeoFence', zone);
    await this.popup.close();
  }

  private markPosition(map: BoundMap, position: Position) {
    this.markedPosition.set(position);
    map.addMarker(position, markerId, markerIcon);
  }
}

/** In map projection units, unlike the radius in the zone form, which is in metres. */
const zoneRadius = 500;
const drawZone = (map: BoundMap, centre: Position) => map.createCircle(centre, zoneRadius, 'Preferred');
