import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { inDatabase } from '../database';

/** The key under which the store keeps the addresses of downloaded files, newest first. */
export const File_Key = 'files';

/** The app's own store. It outlives a log-out, which empties the browser's local storage. */
@Injectable({ providedIn: 'root' })
export class KeyValueStore {
  async get(key: string): Promise<string | undefined> {
    if (Capacitor.isNativePlatform()) return (await (await plugin()).Preferences.get({ key })).value ?? undefined;
    return inDatabase<string | undefined>('readonly', store => store.get(key));
  }

  async set(key: string, value: string) {
    if (Capacitor.isNativePlatform()) return (await plugin()).Preferences.set({ key, value });
    await inDatabase('readwrite', store => store.put(value, key));
  }

  async remove(key: string) {
    if (Capacitor.isNativePlatform()) return (await plugin()).Preferences.remove({ key });
    await inDatabase('readwrite', store => store.delete(key));
  }
}

/** Delivers the module: a plugin itself, awaited, would be asked for a `then` that the phone does not know. */
const plugin = () => import('@capacitor/preferences');
