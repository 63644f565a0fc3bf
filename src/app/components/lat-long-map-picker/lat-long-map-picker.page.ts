import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Subscription } from 'rxjs';
import { MapComponent, type OpenMap } from '@app/blocks/map/map.component';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popups } from '@app/blocks/popup/popups';
import { AjaxService } from '@app/services/server/ajax.service';
import { CommonService } from '@app/services/common.service';
import { currentPosition, type Position } from '@app/services/phone/position';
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
    <app-popup heading="Choose a place">
      <form role="search" (submit)="$event.preventDefault(); getAddressLatlng(search.value)">
        <ion-icon name="search-outline" aria-hidden="true" />
        <input #search type="search" placeholder="Address, or latitude, longitude" aria-label="Search the map" />
      </form>
      <app-map [tilesOnly]="true" (ready)="createMap($event)" (pick)="onClickLocationGetter($event)" />
      <p aria-live="polite">
        @if (shown(); as shown) {
          <span>{{ latitude() }}, {{ longitude() }}</span>
        }
        @if (!isPicked()) {
          Tap the map to choose a place.
        }
      </p>
      <ion-button foot [fill]="isPicked() ? 'solid' : 'outline'" (click)="getBack()">
        {{ isPicked() ? 'Use this place' : 'Back' }}
      </ion-button>
    </app-popup>
  `,
  styleUrl: './lat-long-map-picker.page.css',
})
export class LatLongMapPickerPage {
  private readonly ajax = inject(AjaxService);
  private readonly common = inject(CommonService);
  private readonly popups = inject(Popups);
  private readonly session = inject(Session);

  /** Latitude, a comma, longitude; empty for the phone's own position. */
  readonly currentLocation = input('');

  protected readonly shown = signal<Position | undefined>(undefined);
  protected readonly latitude = computed(() => this.shown()?.lat.toFixed(2));
  protected readonly longitude = computed(() => this.shown()?.lng.toFixed(2));
  protected readonly isPicked = signal(false);

  private open?: OpenMap;
  private searching?: Subscription;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.searching?.unsubscribe());
  }

  protected async createMap(open: OpenMap) {
    this.open = open;
    const known = readPosition(this.currentLocation());
    if (known) {
      this.mark(known, 'LatLngPicker');
      return;
    }
    const position = await currentPosition().catch(() => undefined);
    if (!position || this.isPicked()) return;
    this.mark(position, 'LatLngPicker');
    this.surround(position);
    open.maps.fitBounds(open.map, 2);
  }

  protected onClickLocationGetter(position: Position) {
    const { maps, map } = this.open!;
    maps.clearLayers(map, [1, 2]);
    this.isPicked.set(true);
    this.mark(position, 'updateZone');
    this.surround(position);
    this.session.write('mapLocationPicker', `${position.lat},${position.lng}`);
    this.session.write('latLongPickerGeoFence', maps.circleGeoZone());
  }

  /** Moves the view only; the place is still to be tapped. */
  protected getAddressLatlng(typed: string) {
    this.searching?.unsubscribe();
    if (!typed.trim() || !this.open) return;
    const position = readPosition(typed);
    if (position) {
      this.open.maps.setCenter(this.open.map, position);
      return;
    }
    const query = `format=json&addressdetails=1&q=${encodeURIComponent(typed)}&format=json&limit=1`;
    this.searching = this.ajax
      .ajaxGet<{ lat: string; lon: string }[]>(`${environment.map.addressSearch}?${query}`)
      .subscribe(found => {
        if (found?.length) this.open!.maps.setCenter(this.open!.map, { lat: +found[0].lat, lng: +found[0].lon });
        else if (found) void this.common.presentToast("Can't able to get your location");
      });
  }

  protected async getBack() {
    const zone = this.open?.maps.circleGeoZone();
    if (zone) this.session.write('latLongPickerGeoFence', zone);
    await this.popups.close();
  }

  private mark(position: Position, id: string) {
    const { maps, map } = this.open!;
    this.shown.set(position);
    maps.addMarker(map, position, id, markerPicture);
  }

  private surround(position: Position) {
    const { maps, map } = this.open!;
    maps.createCircle(map, position, 500, 'Preferred');
  }
}
