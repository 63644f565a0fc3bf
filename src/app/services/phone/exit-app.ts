import { Capacitor } from '@capacitor/core';

/** A browser closes only windows that a script has opened. */
export async function exitApp() {
  if (!Capacitor.isNativePlatform()) return window.close();
  const { App } = await import('@capacitor/app');
  await App.exitApp();
}
