import { inject, Injectable } from '@angular/core';
import { catchError, from, Observable, of } from 'rxjs';
import { reloadApp } from '@app/services/page-unload';
import { Session } from '@app/services/session/session';
import { Question, Questions } from './questions';

/** How the browsers call a part of the app that they could not fetch. */
const missing = /dynamically imported module|module script failed/i;
export const isChunkLoadError = (failure: unknown) => missing.test(String(failure));

export const chunkErrorMessage = 'This part of the app could not be loaded.';

const offer: Question = {
  header: chunkErrorMessage,
  message: 'Reload the app to fix this. Anything you have not saved will be lost.',
  ok: 'Reload',
};

/** Those parts of the app that are fetched when first needed. */
@Injectable({ providedIn: 'root' })
export class ChunkLoader {
  private readonly questions = inject(Questions);
  private readonly session = inject(Session);
  /** What did not come, in the browser's words, which name the file. */
  private readonly failed = new Set<string>();
  private isAsking = false;

  /** Nothing when the part did not come. */
  load<T>(fetch: () => Promise<T>): Observable<T | null> {
    return from(fetch()).pipe(
      catchError((failure: unknown) => {
        void this.offerReload(failure);
        return of(null);
      }),
    );
  }

  /**
   * Firefox remembers for as long as the page lives that a part did not load, and asks the server no more; and a newer
   * build has other files. So when a part fails again although the server answers, only a reload brings it.
   */
  async offerReload(failure: unknown) {
    if (!isChunkLoadError(failure)) return false;
    const part = String(failure);
    const isAgain = this.failed.has(part);
    // All who wait for the same part hear of the same failure, one after the other.
    setTimeout(() => this.failed.add(part), 100);
    if (!isAgain || !(await serverAnswers())) return false;
    if (!this.isAsking) void this.ask();
    return true;
  }

  private async ask() {
    this.isAsking = true;
    // The question itself may be what is missing.
    const isWanted = await this.questions.ask(offer).catch(() => confirm(`${offer.header} ${offer.message}`));
    this.isAsking = false;
    if (isWanted) this.reload();
  }

  /**
   * Without a network it waits for one, as the browser would show a page of its own in place of the app. By then, whoever
   * wanted it may be typing somewhere else.
   */
  reload(isWanted = () => true) {
    if (!isWanted()) return;
    if (!navigator.onLine) return addEventListener('online', () => this.reload(isWanted), { once: true });
    this.session.remember('reloaded', Date.now());
    reloadApp();
  }
}

const serverAnswers = () =>
  fetch(document.baseURI, { cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  );
