import { Capacitor } from '@capacitor/core';

/** Closes the app. Browsers usually refuse to close a window that wasn't opened by a script. */
export async function exitApp() {
  if (!Capacitor.isNativePlatform()) return window.close();
  const { App } = await import('@capacitor/app');
  await App.exitApp();
}
