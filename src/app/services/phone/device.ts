import { signal } from '@angular/core';

/**
 * Whether the browser identifies itself as a phone or tablet. Used for update prompts and push messages, but not for
 * the layout.
 */
export const isPhone = () => /android|iphone|ipad|ipod/i.test(navigator.userAgent);

export const isApple = () => /iphone|ipad|ipod/i.test(navigator.userAgent);

/** Matches narrow windows, which get the phone layout. Most tablets are wider and get the desktop layout. */
export const phoneLayout = matchMedia('(max-width: 767px)');

/** Whether the phone layout is in use. Updates when the user rotates the phone or resizes the window. */
export const isPhoneLayout = signal(phoneLayout.matches);
phoneLayout.addEventListener('change', ({ matches }) => isPhoneLayout.set(matches));

/** Returns a unique ID for this phone. It may change when the app is reinstalled. */
export async function getDeviceId() {
  const { Device } = await import('@capacitor/device');
  const { identifier } = await Device.getId();
  return identifier;
}
