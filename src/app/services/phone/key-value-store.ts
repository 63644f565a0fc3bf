import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { inDatabase } from '../database';

/** Key for the list of downloaded files: a JSON array of their URLs, newest first. */
export const File_Key = 'files';

/** Key-value storage that isn't cleared on logout, unlike the browser's local storage. */
@Injectable({ providedIn: 'root' })
export class KeyValueStore {
  async get(key: string): Promise<string | undefined> {
    if (!Capacitor.isNativePlatform()) return inDatabase<string | undefined>('readonly', store => store.get(key));
    const { Preferences } = await loadPlugin();
    const { value } = await Preferences.get({ key });
    return value ?? undefined;
  }

  async set(key: string, value: string) {
    if (Capacitor.isNativePlatform()) return (await loadPlugin()).Preferences.set({ key, value });
    await inDatabase('readwrite', store => store.put(value, key));
  }

  async remove(key: string) {
    if (Capacitor.isNativePlatform()) return (await loadPlugin()).Preferences.remove({ key });
    await inDatabase('readwrite', store => store.delete(key));
  }
}

/**
 * Returns the module rather than the plugin. The plugin is a proxy, so `await` would call `then` on it, which fails on
 * phones.
 */
const loadPlugin = () => import('@capacitor/preferences');
