import { inject } from '@angular/core';
import { NavigationError, Router } from '@angular/router';
import { UnsavedPageChanges } from '@app/blocks/unsaved-page-changes';
import { isChunkLoadError, chunkErrorMessage, ChunkLoader } from '@app/blocks/chunk-loader';
import { Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { Session } from '@app/services/session/session';

/** Minimum time between two reloads, in milliseconds. If a reload didn't help, another one right after it won't either. */
const minReloadInterval = 60_000;

/** Minimum time between two error messages, in milliseconds. */
const minMessageInterval = 5000;

/**
 * Handles pages, popups and maps whose code failed to load. This happens without a network, or after a newer build has
 * replaced this one on the server. The user gets a message and can retry a page. Without a session and a login page
 * there would be nothing to show, so the app reloads instead.
 */
export function handleChunkLoadErrors() {
  const reloadIfNoPage = createReloadIfNoPage();
  const navigationErrors = handleNavigationErrors(reloadIfNoPage);
  const showErrorMessage = createErrorNotifier();
  addEventListener('unhandledrejection', event => {
    if (!isChunkLoadError(event.reason)) return;
    // The user gets a message, so the browser doesn't have to report the error.
    event.preventDefault();
    // Errors of navigations also arrive here, and must not be reported twice.
    const isReported = navigationErrors.has(event.reason as object);
    if (!isReported && !reloadIfNoPage()) void showErrorMessage(event.reason);
  });
}

/** Creates a function that reloads the app if there is no page to show, and returns whether it does. */
function createReloadIfNoPage() {
  const chunkLoader = inject(ChunkLoader);
  const session = inject(Session);
  return () => {
    const hasPage = !!session.visitor() || location.hash.endsWith('/login');
    const lastReloadTime = session.getRemembered('reloaded') ?? 0;
    // Use the absolute value, because the clock may have been set back since the last reload.
    const wasJustReloaded = Math.abs(Date.now() - lastReloadTime) <= minReloadInterval;
    if (hasPage || wasJustReloaded) return false;
    chunkLoader.reload();
    return true;
  };
}

/** Offers a retry if a page failed to load. Returns the errors that were handled. */
function handleNavigationErrors(reloadIfNoPage: () => boolean) {
  const chunkLoader = inject(ChunkLoader);
  const questions = inject(Questions);
  const unsavedPageChanges = inject(UnsavedPageChanges);
  const handledErrors = new WeakSet<object>();
  inject(Router).events.subscribe(async event => {
    if (!(event instanceof NavigationError) || !isChunkLoadError(event.error)) return;
    handledErrors.add(event.error as object);
    if (reloadIfNoPage() || (await chunkLoader.offerReload(event.error))) return;
    const message = 'Please check your internet connection. If it works, try reloading the app.';
    const wantsRetry = await questions.ask({ header: chunkErrorMessage, message, ok: 'Try again' });
    if (wantsRetry) await unsavedPageChanges.retryNavigation(event.url);
  });
  return handledErrors;
}

/** Creates a function that shows a message about a missing part of the app, but not for every error in a row. */
function createErrorNotifier() {
  const chunkLoader = inject(ChunkLoader);
  const dialogs = inject(Dialogs);
  let lastMessageTime = -Infinity;
  return async (error: unknown) => {
    if (await chunkLoader.offerReload(error)) return;
    const wasMessageJustShown = performance.now() - lastMessageTime < minMessageInterval;
    if (wasMessageJustShown) return;
    lastMessageTime = performance.now();
    await dialogs.presentToastwithmoretime(`${chunkErrorMessage} Please try again, or reload the app.`, 'refusal');
  };
}
