import { Component, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { MapComponent } from '@app/blocks/map/map.component';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { LiveFleet } from '@app/services/live/live-fleet';
import { hasPosition, positionOf } from '@app/services/live/live-record';
import type { BoundMap } from '@app/services/maps/bound-map';
import { currentPosition, type Position } from '@app/services/phone/position';
import { Session } from '@app/services/session/session';
import { MapSearchComponent } from '@app/components/map-search/map-search.component';
import { readPosition } from '@app/components/map-search/read-position';

const markerPicture = 'assets/vtstrackhisIcon/Idle.svg';

/**
 * A map on which a tap chooses a place and the zone around it. Open it through `LocationPicker`: the result goes
 * through the storage.
 */
@Component({
  selector: 'app-lat-long-map-picker',
  imports: [IonButton, MapComponent, MapSearchComponent, PopupComponent],
  template: `
    <app-popup size="large" heading="Choose a place">
      <app-map-search (typed)="map?.setCenter($event)" (found)="map?.setCenter($event)" />
      <app-map tilesOnly pickable (ready)="begin($event)" (pick)="choose($event)" />
      <p aria-live="polite">
        @if (shown(); as shown) {
          <span>{{ shown.lat.toFixed(2) }}, {{ shown.lng.toFixed(2) }}</span>
        }
        @if (!isPicked()) {
          Tap the map to choose a place.
        }
      </p>
      <ion-button foot [fill]="isPicked() ? 'solid' : 'outline'" (click)="leave()">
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
   * Latitude, a comma, longitude, or a stored circle, which begins with its centre; empty for the phone's own position,
   * and until that is known the vehicle's.
   */
  readonly currentLocation = input('');

  protected readonly shown = signal<Position | undefined>(undefined);
  protected readonly isPicked = signal(false);

  protected map?: BoundMap;
  protected async begin(map: BoundMap) {
    this.map = map;
    const known = readPosition(this.currentLocation().split('|')[0]);
    if (known) {
      this.mark(map, known, 'LatLngPicker');
      return;
    }
    const vehicle = [this.selectedVehicle.liveRecord(), ...this.fleet.records()].find(
      vehicle => vehicle && hasPosition(vehicle),
    );
    if (vehicle) map.setCenter(positionOf(vehicle));
    const position = await currentPosition().catch(() => undefined);
    if (!position || this.isPicked()) return;
    this.mark(map, position, 'LatLngPicker');
    surround(map, position);
    map.fitBounds(2);
  }

  protected choose(position: Position) {
    const map = this.map!;
    map.clearLayers([1, 2]);
    this.isPicked.set(true);
    this.mark(map, position, 'updateZone');
    surround(map, position);
    this.session.write('mapLocationPicker', `${position.lat},${position.lng}`);
    this.session.write('latLongPickerGeoFence', map.circleGeoZone());
  }

  protected async leave() {
    const zone = this.map?.circleGeoZone();
    if (zone) this.session.write('latLongPickerGeoFence', zone);
    await this.popup.close();
  }

  private mark(map: BoundMap, position: Position, id: string) {
    this.shown.set(position);
    map.addMarker(position, id, markerPicture);
  }
}

/** In the map's own units, unlike the radius of a zone that people enter in metres. */
const surround = (map: BoundMap, position: Position) => map.createCircle(position, 500, 'Preferred');
