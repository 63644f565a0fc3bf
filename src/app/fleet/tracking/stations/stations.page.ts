import { DecimalPipe } from '@angular/common';
import { Component, inject, input, untracked } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { map, of } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { PageComponent } from '@app/blocks/page/page.component';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { hasPosition } from '@app/services/live/live-record';
import { calculateKilometres } from '@app/services/maps/geometry';
import { get, getExternal, toPathSegments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { environment } from '@env/environment';
import {
  isRefusal,
  Place,
  PlaceDetails,
  PlacesResponse,
  quotaExceeded,
  searchWords,
  StoredPlaces,
  toStoredPlace,
} from './places';

/** Nearby places of one type, such as fuel stations. The results are cached until the selected vehicle moves. */
@Component({
  selector: 'app-stations',
  imports: [ResourceStatusComponent, DecimalPipe, IonIcon, PageComponent],
  templateUrl: './stations.page.html',
  styleUrl: './stations.page.css',
})
export class StationsPage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  readonly type = input.required<string>();

  private readonly vehicle = inject(SelectedVehicle).liveRecord();
  private readonly position = { lat: this.vehicle?.latitude ?? 0, lng: this.vehicle?.longitude ?? 0 };
  private readonly positionText = `${this.position.lat},${this.position.lng}`;
  /** Places are stored under the vehicle's VIN. Casting it to a known key gives the stored value a type. */
  private readonly storageKey = this.vehicle?.vin as 'nearbyPlaces';

  protected readonly places = serverResource<Place[]>(() => {
    const type = this.type();
    const searchWord = searchWords[type];
    if (!this.vehicle || !hasPosition(this.vehicle) || !searchWord) return undefined;

    // Read the stored places untracked. Otherwise, storing the response would trigger another load.
    const storedPlaces = untracked(() => this.findStoredPlaces(type));
    if (storedPlaces) return of(storedPlaces);

    const request = get(`/login/nearby${toPathSegments(this.position.lat, this.position.lng, searchWord)}`);
    return this.server
      .loadRecord<PlacesResponse>(request, { requiredField: 'status' })
      .pipe(map(response => response && this.handleResponse(type, response)));
  }, []);

  /** Alt texts for the status images, by path. */
  protected readonly imageDescriptions: Record<string, string | undefined> = {
    'assets/open.svg': 'Open',
    'assets/close.svg': 'Closed',
  };

  /** Returns the distance from the vehicle in kilometres, if we know where the place is. */
  protected getDistance({ geometry }: Place) {
    return geometry?.location && calculateKilometres(this.position, geometry.location);
  }

  protected async callPlace({ place_id }: Place) {
    if (!place_id) {
      await this.showAlert('Sorry,Contact is Not Available');
      return;
    }
    const request = get(`/login/placeid${toPathSegments(place_id)}`);
    const response = await this.serverActions.withLoader(
      this.server.loadRecord<PlaceDetails>(request, { requiredField: 'status' }),
    );
    const phoneNumber = response?.result?.formatted_phone_number;
    const hasFailed = !response || response.status === quotaExceeded || phoneNumber === quotaExceeded;
    if (hasFailed) await this.showAlert('Something went wrong');
    else if (!phoneNumber) await this.showAlert('Sorry,Contact is Not Available');
    else open(`tel:${phoneNumber}`, '_self');
  }

  protected openDirections({ name, vicinity }: Place) {
    const query = {
      api: 1,
      origin: this.positionText,
      destination: [name, vicinity].filter(Boolean).join(),
      travelmode: 'driving',
    };
    open(getExternal(`${environment.map.placePage}/maps/dir/`, query).url, '_self');
  }

  /** Returns the stored places, unless the last request was refused or the vehicle has moved since. */
  private findStoredPlaces(type: string) {
    const stored = this.session.getData(this.storageKey)?.[type]?.[0] as StoredPlaces | undefined;
    const isUpToDate = stored?.updater && stored.prevLatlng === this.positionText;
    return isUpToDate ? stored.results : undefined;
  }

  /** Stores the response and returns its places. If the request was refused, shows an alert and returns `null`. */
  private handleResponse(type: string, { status, results }: PlacesResponse) {
    if (isRefusal(status)) {
      void this.showAlert('Something went wrong');
      this.storeResponse(type, { status: null, results: null, updater: false });
      return null;
    }
    const places = (results ?? []).map(toStoredPlace);
    this.storeResponse(type, { status, results: places, updater: true });
    return places;
  }

  private storeResponse(type: string, response: Omit<StoredPlaces, 'prevLatlng'>) {
    const storedPlaces: StoredPlaces = { prevLatlng: this.positionText, ...response };
    this.session.write(this.storageKey, { ...this.session.getData(this.storageKey), [type]: [storedPlaces] });
  }

  private showAlert(message: string) {
    return this.dialogs.presentAlert('Alert', message);
  }
}
