import { computed, inject, Injectable, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { Dialogs } from '@app/services/dialogs';
import { ServerActions } from '../server-actions';

/** A single visit to a page. Visits are compared by reference, so returning to the same page counts as a new one. */
interface PageVisit {
  path: string;
}

/** Keeps track of the forms that are being saved, even after the user has left their page. */
@Injectable({ providedIn: 'root' })
export class Saving {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly router = inject(Router);
  /** Keys of the `runExclusively` calls in progress. */
  private readonly runningKeys = new Set<string>();
  private readonly currentVisit = signal<PageVisit>({ path: this.getCurrentPath() });
  /** One entry for each form that is being saved: the page visit during which the user submitted it. */
  private readonly pendingVisits = signal<readonly PageVisit[]>([]);
  /**
   * Whether a record form on the open page is being saved, in which case the lists on the page may be outdated. This
   * includes forms that the user submitted during an earlier visit to the page.
   */
  readonly isSaving = computed(() => this.pendingVisits().some(({ path }) => path === this.currentVisit().path));

  constructor() {
    this.router.events.subscribe(event => {
      const path = this.getCurrentPath();
      if (event instanceof NavigationEnd && path !== this.currentVisit().path) this.currentVisit.set({ path });
    });
  }

  /**
   * Record forms call this when they are saved. If the user has left the page and come back by the time `pendingSave`
   * settles, the lists on the page are reloaded.
   */
  async trackSave(pendingSave: Promise<unknown>) {
    const visit = this.currentVisit();
    this.pendingVisits.update(visits => [...visits, visit]);
    try {
      await pendingSave;
    } finally {
      this.pendingVisits.update(visits => visits.toSpliced(visits.indexOf(visit), 1));
      const currentVisit = this.currentVisit();
      const hasReturnedToPage = currentVisit !== visit && currentVisit.path === visit.path;
      // The lists on the page may have been loaded before the form was saved.
      if (hasReturnedToPage) this.serverActions.reloadLists();
    }
  }

  /**
   * Runs `save` and returns its result. If another save with the same key is still in progress, e.g. from a form that
   * the user has left, this shows a warning instead and returns `undefined`.
   */
  async runExclusively<T>(key: unknown, save: () => Promise<T>) {
    const keyText = JSON.stringify(key);
    if (this.runningKeys.has(keyText)) {
      this.showDuplicateWarning();
      return undefined;
    }
    this.runningKeys.add(keyText);
    try {
      return await save();
    } finally {
      this.runningKeys.delete(keyText);
    }
  }

  /**
   * Tells the user why a duplicate form submission wasn't sent. We don't drop it silently, because it may be
   * intentional, e.g. a second payment of the same amount.
   */
  showDuplicateWarning() {
    void this.dialogs.showAlert(
      'The same entries were sent a moment ago, and the server has not answered yet. Please wait for its answer before you save these as well.',
    );
  }

  private getCurrentPath() {
    return this.router.url.split('?')[0];
  }
}
