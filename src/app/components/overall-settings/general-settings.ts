import { Signal } from '@angular/core';
import { Observable } from 'rxjs';
import type { ServerResource } from '@app/services/server-resource';
import type { Reply } from '@app/services/server/server';

/** "dashboard", "gridView", or the menu name of another page. */
export type StartPage = string;
export type MapKind = 'GoogleMap' | 'OpenLayer';

/** Hints below the headings of the settings, such as where a setting applies. */
interface SettingNotes {
  startPage: string;
  map: string;
  notification: string;
}

/**
 * Stores the general settings. The same form appears twice on the settings page: under "General" with `DeviceSettings`,
 * and under "My account" with `AccountSettings`. The `notes` tell the user for whom a change applies.
 */
export abstract class GeneralSettings {
  abstract readonly notes: SettingNotes;
  /** Whether the user can choose between the maps. */
  abstract readonly offersMap: Signal<boolean>;
  /** Whether push notifications are on. */
  abstract readonly notificationsEnabled: Signal<boolean>;
  /** Resources that have to load before it is known whether notifications are on. */
  readonly notificationResources: readonly ServerResource<unknown>[] = [];

  /** Stores the start page that the user has tapped, which may be the current one. */
  abstract setStartPage(tappedPage: StartPage, currentPage: StartPage): unknown;
  /** Returns an error message if the company may not change its map. `allowedMaps` comes from the login. */
  abstract findMapError(allowedMaps: string[] | undefined): string | undefined;
  abstract setMap(kind: MapKind): unknown;
  /** Asked before notifications are switched off. */
  abstract readonly disableQuestion: string;
  abstract setNotifications(on: boolean): Promise<unknown>;
  /** The server expects watched events as a number, and "1" or "0" to switch the whole watch mode on or off. */
  abstract updateWatchmode(vin: string, value: number | '1' | '0'): Observable<Reply>;
}
