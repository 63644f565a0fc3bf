import { inject } from '@angular/core';
import { NavigationError, Router } from '@angular/router';
import { UnsavedPageChanges } from '@app/blocks/unsaved-page-changes';
import { isChunkLoadError, chunkErrorMessage, ChunkLoader } from '@app/blocks/chunk-loader';
import { Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { Session } from '@app/services/session/session';

/**
 * Minimum time between a reload and the next automatic one, in milliseconds. If a reload didn't help, another one right
 * after it won't either.
 */
const minReloadInterval = 60_000;

/** Minimum time between two error messages, in milliseconds. */
const minMessageInterval = 5000;

/**
 * Handles pages, popups, charts and tables whose code fails to load, for example because the user is offline, or
 * because a newer build has replaced this one on the server. We show a message, and offer to retry if a page failed to
 * load. If the login page itself can't be loaded, the screen is empty, so we reload the app instead.
 */
export function handleChunkLoadErrors() {
  const reloadIfLoginPageMissing = createLoginPageReload();
  const isHandledNavigationError = handleNavigationErrors(reloadIfLoginPageMissing);
  const showErrorMessage = createErrorNotifier();
  addEventListener('unhandledrejection', event => {
    if (!isChunkLoadError(event.reason)) return;
    // We handle the error ourselves, so keep it out of the browser's console.
    event.preventDefault();
    // Some failed navigations also end up here, but `handleNavigationErrors` has already taken care of them.
    if (isHandledNavigationError(event.reason)) return;
    if (!reloadIfLoginPageMissing()) void showErrorMessage(event.reason);
  });
}

/**
 * Creates a function that reloads the app if a logged-out user isn't on a login page, because that page has probably
 * failed to load. The function returns whether it will reload the app.
 */
function createLoginPageReload() {
  const chunkLoader = inject(ChunkLoader);
  const session = inject(Session);
  return () => {
    // Only reload for logged-out users, who have no menu. Logged-in users can still open other pages from the side
    // menu.
    const hasSession = !!session.visitor();
    const isLoginPageOpen = location.hash.endsWith('/login');
    const isLoginPageMissing = !hasSession && !isLoginPageOpen;

    const lastReloadTime = session.getRemembered('reloaded') ?? 0;
    // Use the absolute value, because the clock may have been set back since the reload.
    const wasJustReloaded = Math.abs(Date.now() - lastReloadTime) <= minReloadInterval;

    if (!isLoginPageMissing || wasJustReloaded) return false;
    chunkLoader.reload();
    return true;
  };
}

/**
 * Offers a retry when a page fails to load. Returns a function that checks whether an error has already been handled
 * here.
 */
function handleNavigationErrors(reloadIfLoginPageMissing: () => boolean) {
  const chunkLoader = inject(ChunkLoader);
  const questions = inject(Questions);
  const unsavedPageChanges = inject(UnsavedPageChanges);
  const handledErrors = new WeakSet<object>();
  inject(Router).events.subscribe(async event => {
    if (!(event instanceof NavigationError) || !isChunkLoadError(event.error)) return;
    handledErrors.add(event.error as object);
    if (reloadIfLoginPageMissing()) return;
    const hasOfferedReload = await chunkLoader.offerReload(event.error);
    if (hasOfferedReload) return;
    const message = 'Please check your internet connection. If it works, try reloading the app.';
    const wantsRetry = await questions.ask({ header: chunkErrorMessage, message, okLabel: 'Try again' });
    if (wantsRetry) await unsavedPageChanges.retryNavigation(event.url);
  });
  const isHandledError = (error: unknown) => handledErrors.has(error as object);
  return isHandledError;
}

/**
 * Creates a function that tells the user that part of the app couldn't be loaded, or offers to reload the app if that
 * would help. If several errors occur in quick succession, we only show one message.
 */
function createErrorNotifier() {
  const chunkLoader = inject(ChunkLoader);
  const dialogs = inject(Dialogs);
  let lastMessageTime = -Infinity;
  return async (error: unknown) => {
    const hasOfferedReload = await chunkLoader.offerReload(error);
    if (hasOfferedReload) return;
    const wasMessageJustShown = performance.now() - lastMessageTime < minMessageInterval;
    if (wasMessageJustShown) return;
    lastMessageTime = performance.now();
    await dialogs.presentToastwithmoretime(`${chunkErrorMessage} Please try again, or reload the app.`, 'error');
  };
}
