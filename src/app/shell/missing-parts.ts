import { inject } from '@angular/core';
import { NavigationError, Router } from '@angular/router';
import { UnsavedPageChanges } from '@app/blocks/unsaved-page-changes';
import { isChunkLoadError, chunkErrorMessage, ChunkLoader } from '@app/blocks/chunk-loader';
import { Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { Session } from '@app/services/session/session';

/**
 * Pages, popups and maps are fetched when first needed. That fails without a network, and after a newer build has
 * taken the place of this one; the user then hears why nothing opens, and can try a page again. Whoever is logged out
 * would be left without any page, so the app loads itself anew, once there is a network.
 */
export function tellOfMissingParts() {
  const dialogs = inject(Dialogs);
  const entries = inject(UnsavedPageChanges);
  const chunkLoader = inject(ChunkLoader);
  const questions = inject(Questions);
  const router = inject(Router);
  const session = inject(Session);

  /** Whether the app can't go on without what is missing, which a reload brings. */
  const loadsAnew = () => {
    const isStranded = !session.visitor() && !location.hash.endsWith('/login');
    // A part that is missing right after a reload would be missing after the next one too.
    if (!isStranded || Math.abs(Date.now() - (session.remembered('reloaded') ?? 0)) <= 60_000) return false;
    chunkLoader.reload();
    return true;
  };

  /** Whoever called the router may hear of the same failure once more. */
  const ofPages = new WeakSet<object>();
  router.events.subscribe(async event => {
    if (!(event instanceof NavigationError) || !isChunkLoadError(event.error)) return;
    ofPages.add(event.error as object);
    if (loadsAnew() || (await chunkLoader.offerReload(event.error))) return;
    const message = 'Please check your internet connection. If it works, try reloading the app.';
    if (await questions.ask({ header: chunkErrorMessage, message, ok: 'Try again' }))
      await entries.retryNavigation(event.url);
  });

  let told = -Infinity;
  const tell = async (failure: unknown) => {
    if ((await chunkLoader.offerReload(failure)) || performance.now() - told < 5000) return;
    told = performance.now();
    await dialogs.presentToastwithmoretime(`${chunkErrorMessage} Please try again, or reload the app.`, 'refusal');
  };
  addEventListener('unhandledrejection', event => {
    if (!isChunkLoadError(event.reason)) return;
    event.preventDefault();
    if (!ofPages.has(event.reason as object) && !loadsAnew()) void tell(event.reason);
  });
}
