import { DestroyRef, inject, Injectable } from '@angular/core';
import { NavigationEnd, NavigationError, NavigationSkipped, NavigationStart, Router } from '@angular/router';
import { warnBeforeUnload } from '@app/services/page-unload';
import { Session } from '@app/services/session/session';
import { GuardedForm, UnsavedChanges } from './unsaved-changes';
import { getHistoryPosition, Overlays } from './overlays';
import { Popup } from './popup/popup';
import { Questions } from './questions';

/** Asks for confirmation before the user leaves the popup or page while `form` has unsaved changes. */
export function guardUnsavedChanges(form: GuardedForm) {
  const popupOrPage = inject(Popup, { optional: true }) ?? inject(UnsavedPageChanges);
  popupOrPage.forms.add(form);
  inject(DestroyRef).onDestroy(() => popupOrPage.forms.delete(form));
}

/** Guards the unsaved changes of the open page. */
@Injectable({ providedIn: 'root' })
export class UnsavedPageChanges extends UnsavedChanges {
  private readonly questions = inject(Questions);
  private readonly router = inject(Router);
  private readonly session = inject(Session);
  private isAsking = false;
  /** Whether the user has agreed to lose the entries, and the next page is loading. */
  private isLeaving = false;
  /** The value of `isLeaving` when the next page failed to load. */
  private wasLeavingBeforeError = false;

  constructor() {
    super();
    inject(Overlays).blockNavigation = navigation => {
      // A page stays open if only its query parameters change.
      const isOtherPage = navigation.url.split('?')[0] !== this.router.url.split('?')[0];
      // While a form is sent, don't ask: the request continues, and some pages navigate by themselves after saving.
      if (!isOtherPage || this.isSending() || !this.hasUnsavedChanges()) return false;
      void this.askBeforeNavigation(navigation);
      return true;
    };
    this.router.events.subscribe(event => {
      if (event instanceof NavigationError) this.wasLeavingBeforeError = this.isLeaving;
      // The router skips a navigation to the page that is still open.
      const hasEnded = [NavigationEnd, NavigationError, NavigationSkipped].some(type => event instanceof type);
      if (hasEnded) this.isLeaving = false;
    });
    warnBeforeUnload(() => this.hasUnsavedChanges());
    // After the session has ended, nothing can be saved any more.
    this.session.ended.subscribe(() => this.forms.clear());
  }

  override hasUnsavedChanges() {
    return !this.isLeaving && super.hasUnsavedChanges();
  }

  /** Returns whether a part of the page may close. Asks first if it has unsaved changes. */
  async confirmLeaving() {
    return this.isSending() || !this.hasUnsavedChanges() || this.askToDiscard();
  }

  /** Navigates again after a page failed to load. Doesn't repeat the question that the user has already confirmed. */
  async retryNavigation(url: string) {
    this.isLeaving = this.wasLeavingBeforeError;
    await this.router.navigateByUrl(url);
  }

  private async askToDiscard() {
    this.isAsking = true;
    try {
      return await this.questions.confirmLeaving();
    } finally {
      this.isAsking = false;
    }
  }

  /** Cancels the navigation, and repeats it if the user agrees to lose the entries. */
  private async askBeforeNavigation({ navigationTrigger, restoredState, url }: NavigationStart) {
    const { sessionNumber } = this.session;
    const { extras, abort } = this.router.currentNavigation()!;
    abort();
    const isTypedUrl = navigationTrigger !== 'imperative' && !restoredState;
    // The question may still be open from an earlier navigation.
    if (this.isAsking) return;
    const isConfirmed = await this.askToDiscard();
    const hasSessionEnded = sessionNumber !== this.session.sessionNumber;
    if (!isConfirmed || hasSessionEnded) return;
    this.isLeaving = true;
    // Number of history entries to move. Zero if the browser has already restored the position; `history.go(0)` would
    // reload the page.
    const historySteps = restoredState ? getHistoryPosition(restoredState)! - getHistoryPosition(history.state)! : 0;
    if (historySteps) history.go(historySteps);
    else await this.router.navigateByUrl(url, isTypedUrl ? {} : extras);
  }
}
