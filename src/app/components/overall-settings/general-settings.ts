import { Signal } from '@angular/core';
import { Observable } from 'rxjs';
import type { ServerResource } from '@app/services/server-resource';
import type { Reply } from '@app/services/server/server';

/** "dashboard", "gridView", or the menu name of another page. */
export type StartPage = string;
export type MapKind = 'GoogleMap' | 'OpenLayer';

/** Hints shown below the setting headings, for example on which devices a setting applies. */
interface SettingNotes {
  startPage: string;
  map: string;
  notification: string;
}

/**
 * Saves the general settings. The settings page shows the same form twice: the "General" tab saves with
 * `DeviceSettings`, and the "My account" tab with `AccountSettings`. The `notes` tell users where and for whom a change
 * applies.
 */
export abstract class GeneralSettings {
  abstract readonly notes: SettingNotes;
  /** Whether to show the map setting. */
  abstract readonly offersMap: Signal<boolean>;
  abstract readonly notificationsEnabled: Signal<boolean>;
  /** What has to load before we know whether notifications are on. */
  readonly notificationResources: readonly ServerResource<unknown>[] = [];

  /**
   * Saves the start page after the user taps one of the options. If they tap the current page, `AccountSettings`
   * deselects it and saves another one.
   */
  abstract setStartPage(tappedPage: StartPage, currentPage: StartPage): unknown;
  /**
   * Returns an error message if the company isn't allowed to switch maps. `allowedMaps` comes from the login response.
   */
  abstract findMapError(allowedMaps: string[] | undefined): string | undefined;
  abstract setMap(kind: MapKind): unknown;
  /** Confirmation prompt for turning notifications off. */
  abstract readonly disableQuestion: string;
  abstract setNotifications(on: boolean): Promise<unknown>;
  /**
   * To change the watched events, pass their digits as a number. To turn the whole watch mode on or off, pass the
   * string "1" or "0".
   */
  abstract updateWatchmode(vin: string, value: number | '1' | '0'): Observable<Reply>;
}
