import { inject } from '@angular/core';
import { Dialogs } from './dialogs';

/** How the browsers call a part of the app that they could not fetch. */
const missing = /dynamically imported module|module script failed/i;

/**
 * Pages, popups and maps are fetched when first needed. That fails without a network, and after a newer build has
 * taken the place of this one; the user then hears why nothing opens.
 */
export function tellOfMissingParts() {
  const common = inject(Dialogs);
  let told = -Infinity;
  addEventListener('unhandledrejection', event => {
    if (!missing.test(String(event.reason))) return;
    event.preventDefault();
    if (performance.now() - told < 5000) return;
    told = performance.now();
    void common.presentToastwithmoretime(
      'This part of the app did not load. Please try again, or reload the app.',
      'refusal',
    );
  });
}
