import { DestroyRef, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';

/**
 * Handles the phone's back button until the calling component is destroyed. Only the handler with the highest priority
 * is called, unless it passes the event on. An open popup (100) and the side menu (99) have priority.
 */
export function onBackButton(handlePress: (passOn: () => void) => void, priority = 10) {
  const subscription = inject(Platform).backButton.subscribeWithPriority(priority, handlePress);
  inject(DestroyRef).onDestroy(() => subscription.unsubscribe());
}
