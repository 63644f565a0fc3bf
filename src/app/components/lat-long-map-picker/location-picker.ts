import { inject, Injectable } from '@angular/core';
import { Popups } from '@app/blocks/popup/popups';
import { Session } from '@app/services/session/session';
import { LatLongMapPickerPage } from './lat-long-map-picker.page';

export interface PickedLocation {
  /** "latitude,longitude" */
  location: string;
  /**
   * The zone around the location, given by its centre and a point on its edge: "latitude,longitude|latitude,longitude".
   */
  zone: string;
}

/** Lets the user pick a location on a map. */
@Injectable({ providedIn: 'root' })
export class LocationPicker {
  private readonly popups = inject(Popups);
  private readonly session = inject(Session);

  /** Returns the picked location, or `undefined` if the user left the map without picking one. */
  async pickLocation(currentLocation = ''): Promise<PickedLocation | undefined> {
    this.session.remove('mapLocationPicker');
    this.session.remove('latLongPickerGeoFence');
    await this.popups.open(LatLongMapPickerPage, { currentLocation });
    const location = this.session.getText('mapLocationPicker');
    return location ? { location, zone: this.session.getText('latLongPickerGeoFence') ?? '' } : undefined;
  }
}
