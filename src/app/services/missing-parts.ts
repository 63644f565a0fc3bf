import { inject } from '@angular/core';
import { Dialogs } from './dialogs';
import { Session } from './session/session';

/** How the browsers call a part of the app that they could not fetch. */
const missing = /dynamically imported module|module script failed/i;

/**
 * Pages, popups and maps are fetched when first needed. That fails without a network, and after a newer build has
 * taken the place of this one; the user then hears why nothing opens. Whoever is logged out would be left without any
 * page, so the app loads itself anew, once there is a network.
 */
export function tellOfMissingParts() {
  const common = inject(Dialogs);
  const session = inject(Session);
  const reload = () => {
    session.remember('reloaded', Date.now());
    location.reload();
  };
  let told = -Infinity;
  addEventListener('unhandledrejection', event => {
    if (!missing.test(String(event.reason))) return;
    event.preventDefault();
    const isStranded = !session.visitor() && !location.hash.endsWith('/login');
    // A part that is missing right after a reload would be missing after the next one too.
    if (isStranded && Date.now() - (session.remembered('reloaded') ?? 0) > 60_000) {
      if (navigator.onLine) reload();
      else addEventListener('online', reload);
      return;
    }
    if (performance.now() - told < 5000) return;
    told = performance.now();
    void common.presentToastwithmoretime(
      'This part of the app did not load. Please try again, or reload the app.',
      'refusal',
    );
  });
}
