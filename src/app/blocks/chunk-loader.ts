import { inject, Injectable } from '@angular/core';
import { catchError, from, Observable, of } from 'rxjs';
import { reloadApp } from '@app/services/page-unload';
import { Session } from '@app/services/session/session';
import { Question, Questions } from './questions';

/** The browsers' error messages when a lazily loaded chunk of the app can't be fetched. */
const chunkLoadError = /dynamically imported module|module script failed/i;
export const isChunkLoadError = (error: unknown) => chunkLoadError.test(String(error));

export const chunkErrorMessage = 'This part of the app could not be loaded.';

const reloadQuestion: Question = {
  header: chunkErrorMessage,
  message: 'Reload the app to fix this. Anything you have not saved will be lost.',
  okLabel: 'Reload',
};

/** Loads the chunks of the app that are fetched when first needed. */
@Injectable({ providedIn: 'root' })
export class ChunkLoader {
  private readonly questions = inject(Questions);
  private readonly session = inject(Session);
  /** The browser's error messages about failed chunks. They contain the file names, and so identify the chunks. */
  private readonly failedChunks = new Set<string>();
  private isAsking = false;

  /** Loads a chunk. Emits `null` if that fails. */
  loadChunk<T>(importChunk: () => Promise<T>): Observable<T | null> {
    return from(importChunk()).pipe(
      catchError((error: unknown) => {
        void this.offerReload(error);
        return of(null);
      }),
    );
  }

  /**
   * Offers to reload the app if a chunk fails for the second time although the server is reachable. Returns `true` in
   * this case. Only a reload helps then: Firefox never requests a failed module again, and a newer build has other
   * files.
   */
  async offerReload(error: unknown) {
    if (!isChunkLoadError(error)) return false;
    const chunk = String(error);
    const hasFailedBefore = this.failedChunks.has(chunk);
    // Everything that needs this chunk reports the same failure. Remember it only at the next click, such as on “Try
    // again”, so that these reports count as one.
    addEventListener('click', () => this.failedChunks.add(chunk), { capture: true, once: true });
    if (!hasFailedBefore || !(await isServerReachable())) return false;
    if (!this.isAsking) void this.askForReload();
    return true;
  }

  private async askForReload() {
    this.isAsking = true;
    // Fall back to the browser's own dialog, because the app's dialog may be in a missing chunk too.
    const isConfirmed = await this.questions
      .ask(reloadQuestion)
      .catch(() => confirm(`${reloadQuestion.header} ${reloadQuestion.message}`));
    this.isAsking = false;
    if (isConfirmed) this.reload();
  }

  /**
   * Reloads the app. Without a network, the reload waits until the app is online, because the browser would replace the
   * app with an error page. `isStillWanted` is called again after the wait: the user may be typing on another page by
   * then.
   */
  reload(isStillWanted = () => true) {
    if (!isStillWanted()) return;
    if (!navigator.onLine) return addEventListener('online', () => this.reload(isStillWanted), { once: true });
    this.session.remember('reloaded', Date.now());
    reloadApp();
  }
}

const isServerReachable = () =>
  fetch(document.baseURI, { cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  );
