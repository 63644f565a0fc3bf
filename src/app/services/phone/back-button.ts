import { DestroyRef, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';

/**
 * Handles the phone's back button until the calling component is destroyed. Only the handler with the highest priority
 * runs, unless it passes the event on. Open popups have priority 100, and the side menu has 99.
 */
export function onBackButton(handlePress: (passOn: () => void) => void, priority = 10) {
  const subscription = inject(Platform).backButton.subscribeWithPriority(priority, handlePress);
  inject(DestroyRef).onDestroy(() => subscription.unsubscribe());
}
