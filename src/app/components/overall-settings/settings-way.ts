import { Signal } from '@angular/core';
import { Observable } from 'rxjs';
import type { ServerResource } from '@app/services/server-resource';
import type { Reply } from '@app/services/server/server';

/** "dashboard", "gridView", or the menu's name of any other page. */
export type StartPage = string;
export type MapKind = 'GoogleMap' | 'OpenLayer';

/**
 * How far the general settings reach and how they get there. The same form stands on the settings page, where it
 * is for this device, and in the panel, where it is for the user's account.
 */
export abstract class SettingsWay {
  abstract readonly notes: { startPage: string; map: string; notification: string };
  abstract readonly offersMap: Signal<boolean>;
  abstract readonly notification: Signal<boolean>;
  /** The answers without which nobody knows whether there are notifications. */
  readonly asked: readonly ServerResource<unknown>[] = [];

  abstract useStartPage(tapped: StartPage, current: StartPage): unknown;
  /** Why this company may not change its map. */
  abstract mapRefusal(allowed: string[] | undefined): string | undefined;
  abstract useMap(kind: MapKind): unknown;
  abstract readonly disableQuestion: string;
  abstract notify(on: boolean): Promise<unknown>;
  /** The servers take the watched kinds as a number, on and off as a text. */
  abstract updateWatchmode(vin: string, value: number | '1' | '0'): Observable<Reply>;
}
