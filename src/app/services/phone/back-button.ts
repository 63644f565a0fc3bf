import { DestroyRef, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';

/**
 * Takes the phone's back button for as long as the calling component lives. Of all takers only the one with the
 * highest priority hears a press, unless it passes it on. An open popup (100) and the side menu (99) close first.
 */
export function onBackButton(press: (passOn: () => void) => void, priority = 10) {
  const subscription = inject(Platform).backButton.subscribeWithPriority(priority, press);
  inject(DestroyRef).onDestroy(() => subscription.unsubscribe());
}
