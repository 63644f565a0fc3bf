import { DestroyRef, inject, Injectable } from '@angular/core';
import { NavigationEnd, NavigationError, NavigationSkipped, NavigationStart, Router } from '@angular/router';
import { warnBeforeUnload } from '@app/services/page-unload';
import { Session } from '@app/services/session/session';
import { GuardedForm, UnsavedChanges } from './unsaved-changes';
import { getHistoryPosition, Overlays } from './overlays';
import { Popup } from './popup/popup';
import { Questions } from './questions';

/**
 * Asks for confirmation if the user leaves the page or dismisses the popup while `form` has unsaved changes. The
 * popup's own buttons close it without asking.
 */
export function guardUnsavedChanges(form: GuardedForm) {
  const popupOrPage = inject(Popup, { optional: true }) ?? inject(UnsavedPageChanges);
  popupOrPage.forms.add(form);
  inject(DestroyRef).onDestroy(() => popupOrPage.forms.delete(form));
}

/** Keeps users from accidentally losing unsaved changes when they leave a page. */
@Injectable({ providedIn: 'root' })
export class UnsavedPageChanges extends UnsavedChanges {
  private readonly questions = inject(Questions);
  private readonly router = inject(Router);
  private readonly session = inject(Session);
  private isAsking = false;
  /** Whether the user has agreed to discard their changes and the next page is loading. */
  private isLeaving = false;
  /** What `isLeaving` was when a page last failed to load. Restored if the user tries again. */
  private wasLeavingBeforeError = false;

  constructor() {
    super();
    inject(Overlays).blockNavigation = navigation => {
      // A page stays open if only its query parameters change.
      const isOtherPage = navigation.url.split('?')[0] !== this.router.url.split('?')[0];
      // Don't ask while a form is being sent: the request continues anyway, and some pages navigate by themselves after
      // saving.
      if (!isOtherPage || this.isSending() || !this.hasUnsavedChanges()) return false;
      void this.askBeforeNavigation(navigation);
      return true;
    };
    this.router.events.subscribe(event => {
      if (event instanceof NavigationError) this.wasLeavingBeforeError = this.isLeaving;
      // If the target page is already open, the router emits `NavigationSkipped` instead of `NavigationEnd`.
      const hasEnded = [NavigationEnd, NavigationError, NavigationSkipped].some(type => event instanceof type);
      if (hasEnded) this.isLeaving = false;
    });
    warnBeforeUnload(() => this.hasUnsavedChanges());
    // Once the session has ended, the changes can't be saved anyway, so don't ask about them.
    this.session.ended.subscribe(() => this.forms.clear());
  }

  override hasUnsavedChanges() {
    return !this.isLeaving && super.hasUnsavedChanges();
  }

  /**
   * Returns whether a form on the page may discard its entries, e.g. to edit another record. Asks the user first if the
   * page has unsaved changes, unless a form is being sent.
   */
  async confirmLeaving() {
    return this.isSending() || !this.hasUnsavedChanges() || this.askToDiscard();
  }

  /**
   * Retries a navigation after the page failed to load. If the user has already agreed to discard their changes, we
   * don't ask again.
   */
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

  /** Cancels the navigation, then repeats it if the user agrees to discard their changes. */
  private async askBeforeNavigation({ navigationTrigger, restoredState, url }: NavigationStart) {
    const { sessionNumber } = this.session;
    const { extras, abort } = this.router.currentNavigation()!;
    abort();
    const isTypedUrl = navigationTrigger !== 'imperative' && !restoredState;
    // The confirmation prompt may already be open.
    if (this.isAsking) return;
    const isConfirmed = await this.askToDiscard();
    const hasSessionEnded = sessionNumber !== this.session.sessionNumber;
    if (!isConfirmed || hasSessionEnded) return;
    this.isLeaving = true;
    // How many history entries to go back or forward. This is 0 if the user hasn't pressed Back or Forward, or if the
    // browser is already at the right entry. We then navigate by URL, because `history.go(0)` would reload the page.
    const historySteps = restoredState ? getHistoryPosition(restoredState)! - getHistoryPosition(history.state)! : 0;
    if (historySteps) history.go(historySteps);
    else await this.router.navigateByUrl(url, isTypedUrl ? {} : extras);
  }
}
