import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** The key under which the store keeps the addresses of downloaded files, newest first. */
export const File_Key = 'files';

/** The app's own store. It outlives a log-out, which empties the browser's local storage. */
@Injectable({ providedIn: 'root' })
export class KeyValueStore {
  async get(key: string): Promise<string | undefined> {
    if (Capacitor.isNativePlatform()) return (await (await plugin()).Preferences.get({ key })).value ?? undefined;
    return this.run('readonly', store => store.get(key));
  }

  async set(key: string, value: string) {
    if (Capacitor.isNativePlatform()) return (await plugin()).Preferences.set({ key, value });
    await this.run('readwrite', store => store.put(value, key));
  }

  async remove(key: string) {
    if (Capacitor.isNativePlatform()) return (await plugin()).Preferences.remove({ key });
    await this.run('readwrite', store => store.delete(key));
  }

  private async run<T>(mode: IDBTransactionMode, action: (store: IDBObjectStore) => IDBRequest<T>) {
    const opening = indexedDB.open('app', 1);
    opening.onupgradeneeded = () => opening.result.createObjectStore('values');
    const database = await settled(opening);
    try {
      return await settled(action(database.transaction('values', mode).objectStore('values')));
    } finally {
      database.close();
    }
  }
}

/** Delivers the module: a plugin itself, awaited, would be asked for a `then` that the phone does not know. */
const plugin = () => import('@capacitor/preferences');

const settled = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
