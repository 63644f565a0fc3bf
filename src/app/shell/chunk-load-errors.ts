import { inject, Injectable } from '@angular/core';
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
@Injectable({ providedIn: 'root' })
export class ChunkLoadErrors {
  private readonly chunkLoader = inject(ChunkLoader);
  private readonly dialogs = inject(Dialogs);
  private readonly questions = inject(Questions);
  private readonly router = inject(Router);
  private readonly session = inject(Session);
  private readonly unsavedPageChanges = inject(UnsavedPageChanges);

  /** Errors of navigations. They may also arrive as unhandled rejections and must not be reported twice. */
  private readonly navigationErrors = new WeakSet<object>();
  private lastMessageTime = -Infinity;

  /** Handles all errors from now on. */
  handle() {
    this.router.events.subscribe(event => {
      if (event instanceof NavigationError && isChunkLoadError(event.error)) void this.handleNavigationError(event);
    });
    addEventListener('unhandledrejection', event => {
      if (isChunkLoadError(event.reason)) this.handleRejection(event);
    });
  }

  private async handleNavigationError({ error, url }: NavigationError) {
    this.navigationErrors.add(error as object);
    if (this.reloadIfNoPage() || (await this.chunkLoader.offerReload(error))) return;
    const message = 'Please check your internet connection. If it works, try reloading the app.';
    const wantsRetry = await this.questions.ask({ header: chunkErrorMessage, message, ok: 'Try again' });
    if (wantsRetry) await this.unsavedPageChanges.retryNavigation(url);
  }

  private handleRejection(event: PromiseRejectionEvent) {
    // The user gets a message, so the browser doesn't have to report the error.
    event.preventDefault();
    const isNavigationError = this.navigationErrors.has(event.reason as object);
    if (!isNavigationError && !this.reloadIfNoPage()) void this.showMessage(event.reason);
  }

  /** Reloads the app if there is no page to show, and returns whether it does. */
  private reloadIfNoPage() {
    const hasPage = !!this.session.visitor() || location.hash.endsWith('/login');
    const lastReloadTime = this.session.getRemembered('reloaded') ?? 0;
    // Use the absolute value, because the clock may have been set back since the last reload.
    const wasJustReloaded = Math.abs(Date.now() - lastReloadTime) <= minReloadInterval;
    if (hasPage || wasJustReloaded) return false;
    this.chunkLoader.reload();
    return true;
  }

  private async showMessage(error: unknown) {
    if (await this.chunkLoader.offerReload(error)) return;
    const wasMessageJustShown = performance.now() - this.lastMessageTime < minMessageInterval;
    if (wasMessageJustShown) return;
    this.lastMessageTime = performance.now();
    const message = `${chunkErrorMessage} Please try again, or reload the app.`;
    await this.dialogs.presentToastwithmoretime(message, 'refusal');
  }
}
