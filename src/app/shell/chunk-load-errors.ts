import { inject } from '@angular/core';
import { NavigationError, Router } from '@angular/router';
import { UnsavedPageChanges } from '@app/blocks/unsaved-page-changes';
import { isChunkLoadError, chunkErrorMessage, ChunkLoader } from '@app/blocks/chunk-loader';
import { Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { Session } from '@app/services/session/session';

/** How long after a reload the app doesn't reload again, in milliseconds: if it didn't help, another one won't either. */
const minReloadInterval = 60_000;

/** How long further errors show no message after one was shown, in milliseconds. */
const minMessageInterval = 5000;

/**
 * Handles pages, popups and maps whose code failed to load. This happens without a network, or after a newer build has
 * replaced this one on the server. The user gets a message and can retry a page. Without a session and a login page
 * there would be nothing to show, so the app reloads instead.
 */
export function handleChunkLoadErrors() {
  const dialogs = inject(Dialogs);
  const unsavedPageChanges = inject(UnsavedPageChanges);
  const chunkLoader = inject(ChunkLoader);
  const questions = inject(Questions);
  const router = inject(Router);
  const session = inject(Session);

  /** Reloads the app if there is no page to show, and returns whether it does. */
  const reloadIfNoPage = () => {
    const hasPage = !!session.visitor() || location.hash.endsWith('/login');
    const lastReloadTime = session.getRemembered('reloaded') ?? 0;
    // The clock may have been set back since the last reload.
    const wasJustReloaded = Math.abs(Date.now() - lastReloadTime) <= minReloadInterval;
    if (hasPage || wasJustReloaded) return false;
    chunkLoader.reload();
    return true;
  };

  /** Errors of navigations. They may also arrive as unhandled rejections and must not be reported twice. */
  const navigationErrors = new WeakSet<object>();
  router.events.subscribe(async event => {
    if (!(event instanceof NavigationError) || !isChunkLoadError(event.error)) return;
    navigationErrors.add(event.error as object);
    if (reloadIfNoPage() || (await chunkLoader.offerReload(event.error))) return;
    const message = 'Please check your internet connection. If it works, try reloading the app.';
    const wantsRetry = await questions.ask({ header: chunkErrorMessage, message, ok: 'Try again' });
    if (wantsRetry) await unsavedPageChanges.retryNavigation(event.url);
  });

  let lastMessageTime = -Infinity;
  const showErrorMessage = async (error: unknown) => {
    if (await chunkLoader.offerReload(error)) return;
    const wasMessageJustShown = performance.now() - lastMessageTime < minMessageInterval;
    if (wasMessageJustShown) return;
    lastMessageTime = performance.now();
    await dialogs.presentToastwithmoretime(`${chunkErrorMessage} Please try again, or reload the app.`, 'refusal');
  };
  addEventListener('unhandledrejection', event => {
    if (!isChunkLoadError(event.reason)) return;
    // The user gets a message, so the browser doesn't have to report the error.
    event.preventDefault();
    const isReported = navigationErrors.has(event.reason as object);
    if (!isReported && !reloadIfNoPage()) void showErrorMessage(event.reason);
  });
}
