import { Component, DestroyRef, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Subscription } from 'rxjs';
import { MapComponent } from '@app/blocks/map/map.component';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { Dialogs } from '@app/services/dialogs';
import type { BoundMap } from '@app/services/maps/bound-map';
import { currentPosition, type Position } from '@app/services/phone/position';
import { outside } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { environment } from '@env/environment';
import { readPosition } from './read-position';

const markerPicture = 'assets/vtstrackhisIcon/Idle.svg';

/**
 * A map on which a tap chooses a place and the zone around it. Open it through `LocationPicker`: the result goes
 * through the storage.
 */
@Component({
  selector: 'app-lat-long-map-picker',
  imports: [IonButton, IonIcon, MapComponent, PopupComponent],
  template: `
    <app-popup size="large" heading="Choose a place">
      <form role="search" (submit)="$event.preventDefault(); search(searched.value)">
        <ion-icon name="search-outline" aria-hidden="true" />
        <input #searched type="search" placeholder="Address, or latitude, longitude" aria-label="Search the map" />
      </form>
      <app-map [tilesOnly]="true" (ready)="begin($event)" (pick)="choose($event)" />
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
  private readonly dialogs = inject(Dialogs);
  private readonly popup = inject(Popup);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** Latitude, a comma, longitude; empty for the phone's own position. */
  readonly currentLocation = input('');

  protected readonly shown = signal<Position | undefined>(undefined);
  protected readonly isPicked = signal(false);

  private map?: BoundMap;
  private searching?: Subscription;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.searching?.unsubscribe());
  }

  protected async begin(map: BoundMap) {
    this.map = map;
    const known = readPosition(this.currentLocation());
    if (known) {
      this.mark(map, known, 'LatLngPicker');
      return;
    }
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

  /** Moves the view only; the place is still to be tapped. */
  protected search(typed: string) {
    this.searching?.unsubscribe();
    const { map } = this;
    if (!typed.trim() || !map) return;
    const position = readPosition(typed);
    if (position) {
      map.setCenter(position);
      return;
    }
    const request = outside(environment.map.addressSearch, { format: 'json', addressdetails: 1, q: typed, limit: 1 });
    this.searching = this.server.list<{ lat: string; lon: string }>(request).subscribe(found => {
      const place = found?.[0] && readPosition(`${found[0].lat},${found[0].lon}`);
      if (place) map.setCenter(place);
      else void this.dialogs.presentToast(found ? "Can't able to get your location" : 'The search did not answer.');
    });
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

const surround = (map: BoundMap, position: Position) => map.createCircle(position, 500, 'Preferred');
