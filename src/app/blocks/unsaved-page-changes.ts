import { DestroyRef, inject, Injectable } from '@angular/core';
import { NavigationEnd, NavigationError, NavigationSkipped, NavigationStart, Router } from '@angular/router';
import { warnBeforeUnload } from '@app/services/page-unload';
import { Session } from '@app/services/session/session';
import { EntryHolder, UnsavedChanges } from './unsaved-changes';
import { Overlays } from './overlays';
import { Popup } from './popup/popup';
import { Questions } from './questions';

/** Whoever leaves what is entered here by accident is asked first, in a popup as on a page. */
export function guardUnsavedChanges(own: EntryHolder) {
  const place = inject(Popup, { optional: true }) ?? inject(UnsavedPageChanges);
  place.forms.add(own);
  inject(DestroyRef).onDestroy(() => place.forms.delete(own));
}

/** What people have entered on the page that is open. */
@Injectable({ providedIn: 'root' })
export class UnsavedPageChanges extends UnsavedChanges {
  private readonly questions = inject(Questions);
  private readonly router = inject(Router);
  private readonly session = inject(Session);
  private isAsking = false;
  /** Whether somebody who gives his entries up is on his way. Where the next page does not come, he still has them. */
  private isLeaving = false;
  /** Whether he was when the next page did not come. */
  private wasLeaving = false;

  constructor() {
    super();
    inject(Overlays).blockNavigation = way => {
      // The same page with another search stays open.
      const isLeft = way.url.split('?')[0] !== this.router.url.split('?')[0];
      // Leaving stops nothing that is on its way, and some pages lead on by themselves once all is saved.
      if (!isLeft || this.isSending() || !this.hasUnsavedChanges()) return false;
      void this.ask(way);
      return true;
    };
    this.router.events.subscribe(event => {
      if (event instanceof NavigationError) this.wasLeaving = this.isLeaving;
      // The router skips the way to the page where he still is.
      const isOver = [NavigationEnd, NavigationError, NavigationSkipped].some(type => event instanceof type);
      if (isOver) this.isLeaving = false;
    });
    warnBeforeUnload(() => this.hasUnsavedChanges());
    // Nobody could save them any more.
    this.session.ended.subscribe(() => this.forms.clear());
  }

  override hasUnsavedChanges() {
    return !this.isLeaving && super.hasUnsavedChanges();
  }

  /** Whether a part of the page may go with what is entered there. */
  async confirmLeaving() {
    return this.isSending() || !this.hasUnsavedChanges() || this.askAboutLoss();
  }

  /** Opens a page that did not come at first. Whoever has given his entries up for it is not asked again. */
  async retryNavigation(url: string) {
    this.isLeaving = this.wasLeaving;
    await this.router.navigateByUrl(url);
  }

  private askAboutLoss() {
    this.isAsking = true;
    return this.questions.confirmLeaving().finally(() => (this.isAsking = false));
  }

  /** The page stays until he has decided. Then he gets where he wanted to go. */
  private async ask({ navigationTrigger, restoredState, url }: NavigationStart) {
    const { sessionNumber } = this.session;
    const { extras, abort } = this.router.currentNavigation()!;
    abort();
    const isTyped = navigationTrigger !== 'imperative' && !restoredState;
    // The browser shows an address that was typed, and the router takes back only steps of its own.
    if (isTyped) history.back();
    // Whoever types another address meanwhile has the question before him.
    if (this.isAsking) return;
    const isAllowed = await this.askAboutLoss();
    if (!isAllowed || sessionNumber !== this.session.sessionNumber) return;
    this.isLeaving = true;
    // A typed address has the number of the page before it. The browser is back there already, and `go(0)` is a reload.
    const steps = restoredState ? placeOf(restoredState) - placeOf(history.state) : 0;
    if (steps) history.go(steps);
    else await this.router.navigateByUrl(url, isTyped ? {} : extras);
  }
}

/** The router numbers its steps in the browser's history, and people may take several at once. */
const placeOf = (state: unknown) => (state as Record<'ɵrouterPageId', number>).ɵrouterPageId;
