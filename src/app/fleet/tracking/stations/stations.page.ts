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
import { distanceInKilometres } from '@app/services/maps/geometry';
import { get, getExternal, pathSegments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { environment } from '@env/environment';
import { FoundPlaces, isRefused, Place, PlaceDetails, PlacesAnswer, searchWords, shortened } from './places';

/** Places of one kind near the selected vehicle. They are loaded again only after the vehicle has moved. */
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
  private readonly centre = { lat: this.vehicle?.latitude ?? 0, lng: this.vehicle?.longitude ?? 0 };
  private readonly prevLatlng = `${this.centre.lat},${this.centre.lng}`;
  /** The places are stored under the vehicle's VIN, without a prefix. */
  private readonly key = this.vehicle?.vin as 'nearbyPlaces';

  protected readonly places = serverResource<Place[]>(() => {
    const type = this.type();
    const searchWord = searchWords[type];
    if (!this.vehicle || !hasPosition(this.vehicle) || !searchWord) return undefined;
    const storedPlaces = untracked(() => this.session.getData(this.key))?.[type]?.[0] as FoundPlaces | undefined;
    if (storedPlaces?.updater && storedPlaces.results && storedPlaces.prevLatlng === this.prevLatlng)
      return of(storedPlaces.results);
    const request = get(`/login/nearby${pathSegments(this.centre.lat, this.centre.lng, searchWord)}`);
    return this.server
      .loadRecord<PlacesAnswer>(request, 'status')
      .pipe(map(response => response && this.storePlaces(type, response)));
  }, []);

  protected readonly signs: Record<string, string | undefined> = {
    'assets/open.svg': 'Open',
    'assets/close.svg': 'Closed',
  };

  protected distance({ geometry }: Place) {
    return geometry?.location && distanceInKilometres(this.centre, geometry.location);
  }

  protected async call({ place_id }: Place) {
    if (!place_id) return this.refuse('Sorry,Contact is Not Available');
    const request = get(`/login/placeid${pathSegments(place_id)}`);
    const response = await this.serverActions.withLoader(this.server.loadRecord<PlaceDetails>(request, 'status'));
    const number = response?.result?.formatted_phone_number;
    if (!response || [response.status, number].includes('OVER_QUERY_LIMIT')) await this.refuse('Something went wrong');
    else if (!number) await this.refuse('Sorry,Contact is Not Available');
    else open(`tel:${number}`, '_self');
  }

  protected drive({ name, vicinity }: Place) {
    const directions = {
      api: 1,
      origin: this.prevLatlng,
      destination: [name, vicinity].filter(Boolean).join(),
      travelmode: 'driving',
    };
    open(getExternal(`${environment.map.placePage}/maps/dir/`, directions).url, '_self');
  }

  /** A refusal is stored too, and makes the next visit load the places again. */
  private storePlaces(type: string, { status, results }: PlacesAnswer) {
    const isAccepted = !isRefused(status);
    const places = (results ?? []).map(shortened);
    if (!isAccepted) void this.refuse('Something went wrong');
    const found: FoundPlaces = {
      prevLatlng: this.prevLatlng,
      status: isAccepted ? status : null,
      results: isAccepted ? places : null,
      updater: isAccepted,
    };
    this.session.write(this.key, { ...this.session.getData(this.key), [type]: [found] });
    return isAccepted ? places : null;
  }

  private refuse(message: string) {
    return this.dialogs.presentAlert('Alert', message);
  }
}
