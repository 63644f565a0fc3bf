import { inject, Injectable } from '@angular/core';
import { catchError, from, Observable, of } from 'rxjs';
import { reloadApp } from '@app/services/page-unload';
import { Session } from '@app/services/session/session';
import { Question, Questions } from './questions';

/** Matches the errors that browsers throw when they can't fetch a lazy-loaded chunk. */
const chunkLoadError = /dynamically imported module|module script failed/i;
export const isChunkLoadError = (error: unknown) => chunkLoadError.test(String(error));

export const chunkErrorMessage = 'This part of the app could not be loaded.';

const reloadQuestion: Question = {
  header: chunkErrorMessage,
  message: 'Reload the app to fix this. Anything you have not saved will be lost.',
  okLabel: 'Reload',
};

/** Lazy-loads parts of the app, and offers to reload the app if a chunk keeps failing. */
@Injectable({ providedIn: 'root' })
export class ChunkLoader {
  private readonly questions = inject(Questions);
  private readonly session = inject(Session);
  /**
   * Error messages of chunks that failed to load. Most browsers include the file name, so we can tell the chunks apart.
   */
  private readonly failedChunks = new Set<string>();
  private isAsking = false;

  /** Loads a chunk. Emits `null` on failure. */
  loadChunk<T>(importChunk: () => Promise<T>): Observable<T | null> {
    return from(importChunk()).pipe(
      catchError((error: unknown) => {
        void this.offerReload(error);
        return of(null);
      }),
    );
  }

  /**
   * Offers to reload the app if a chunk fails again although the server is reachable. Returns `true` in that case. Only
   * a reload helps at that point: Firefox never re-requests a failed module, and a newer build has different file
   * names.
   */
  async offerReload(error: unknown) {
    if (!isChunkLoadError(error)) return false;
    const chunk = String(error);
    const hasFailedBefore = this.failedChunks.has(chunk);
    // Several parts of the page may report the same failure at once. Only remember it when the user next clicks
    // something, such as "Try again", so that these reports don't count as repeated failures.
    addEventListener('click', () => this.failedChunks.add(chunk), { capture: true, once: true });
    if (!hasFailedBefore || !(await isServerReachable())) return false;
    if (!this.isAsking) void this.askForReload();
    return true;
  }

  private async askForReload() {
    this.isAsking = true;
    // The chunk with our own dialog may be missing too, so fall back to the browser's.
    const isConfirmed = await this.questions
      .ask(reloadQuestion)
      .catch(() => confirm(`${reloadQuestion.header} ${reloadQuestion.message}`));
    this.isAsking = false;
    if (isConfirmed) this.reload();
  }

  /**
   * Reloads the app. If the user is offline, we wait for the connection to return, because the browser would replace
   * the app with an error page. We then call `isStillWanted` again, because the user may be typing on another page by
   * that time.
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
