import { inject, Injectable } from '@angular/core';
import { Popups } from '@app/blocks/popup/popups';
import { Session } from '@app/services/session/session';
import { LatLongMapPickerPage } from './lat-long-map-picker.page';

export interface PickedLocation {
  /** Latitude, a comma, longitude. */
  location: string;
  /** The zone around it, as the servers store it. */
  zone: string;
}

/** Lets the user choose a place on a map. */
@Injectable({ providedIn: 'root' })
export class LocationPicker {
  private readonly popups = inject(Popups);
  private readonly session = inject(Session);

  /** Nothing when the user left the map without choosing. The picker answers through the storage. */
  async pick(currentLocation = ''): Promise<PickedLocation | undefined> {
    this.session.remove('mapLocationPicker');
    this.session.remove('latLongPickerGeoFence');
    await this.popups.open(LatLongMapPickerPage, { currentLocation });
    const location = this.session.text('mapLocationPicker');
    return location ? { location, zone: this.session.text('latLongPickerGeoFence') ?? '' } : undefined;
  }
}
