import { inject } from '@angular/core';
import { NavigationError, Router } from '@angular/router';
import { UnsavedPageChanges } from '@app/blocks/unsaved-page-changes';
import { isChunkLoadError, chunkErrorMessage, ChunkLoader } from '@app/blocks/chunk-loader';
import { Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { Session } from '@app/services/session/session';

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

  /** Reloads the app if there is no page to show. Returns whether it does. */
  const reloadIfNoPage = () => {
    const hasNoPage = !session.visitor() && !location.hash.endsWith('/login');
    // If the last reload didn't help, another one won't either.
    const wasJustReloaded = Math.abs(Date.now() - (session.getRemembered('reloaded') ?? 0)) <= 60_000;
    if (!hasNoPage || wasJustReloaded) return false;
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
    if (await questions.ask({ header: chunkErrorMessage, message, ok: 'Try again' }))
      await unsavedPageChanges.retryNavigation(event.url);
  });

  let lastMessageTime = -Infinity;
  const showErrorMessage = async (error: unknown) => {
    if ((await chunkLoader.offerReload(error)) || performance.now() - lastMessageTime < 5000) return;
    lastMessageTime = performance.now();
    await dialogs.presentToastwithmoretime(`${chunkErrorMessage} Please try again, or reload the app.`, 'refusal');
  };
  addEventListener('unhandledrejection', event => {
    if (!isChunkLoadError(event.reason)) return;
    event.preventDefault();
    if (!navigationErrors.has(event.reason as object) && !reloadIfNoPage()) void showErrorMessage(event.reason);
  });
}
