import { signal } from '@angular/core';

/** Whether the browser identifies itself as a phone. Updates and push messages depend on this, not on the layout. */
export const isPhone = () => /android|iphone|ipad|ipod/i.test(navigator.userAgent);

export const isApple = () => /iphone|ipad|ipod/i.test(navigator.userAgent);

/** Matches narrow screens, which get the phone layout. Tablets get the desktop layout. */
export const phoneLayout = matchMedia('(max-width: 767px)');

/** Whether the phone layout is in use. Changes when the user turns the phone or resizes the window. */
export const isPhoneLayout = signal(phoneLayout.matches);
phoneLayout.addEventListener('change', ({ matches }) => isPhoneLayout.set(matches));

/** Returns the phone's permanent id for this installation of the app. */
export async function getDeviceId() {
  const { Device } = await import('@capacitor/device');
  const { identifier } = await Device.getId();
  return identifier;
}
