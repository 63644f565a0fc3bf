import { computed, inject, Injectable, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { Dialogs } from '@app/services/dialogs';
import { ServerActions } from '../server-actions';

/** One visit of a page. Each visit is a new object, so that two visits of the same page are different. */
interface PageVisit {
  path: string;
}

/** Tracks the forms that are being saved, also after the user has left their page. */
@Injectable({ providedIn: 'root' })
export class Saving {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly router = inject(Router);
  /** Keys of the `runExclusively` calls in progress. */
  private readonly runningKeys = new Set<string>();
  private readonly currentVisit = signal<PageVisit>({ path: this.getCurrentPath() });
  /** For each form that is being saved, the page visit during which the user submitted it. */
  private readonly pendingVisits = signal<readonly PageVisit[]>([]);
  /**
   * Whether a form of the open page is being saved, so that the lists on the page may be outdated. The user may have
   * submitted the form during an earlier visit.
   */
  readonly isSaving = computed(() => this.pendingVisits().some(({ path }) => path === this.currentVisit().path));

  constructor() {
    this.router.events.subscribe(event => {
      const path = this.getCurrentPath();
      if (event instanceof NavigationEnd && path !== this.currentVisit().path) this.currentVisit.set({ path });
    });
  }

  /** Call this with the promise of each form that is being saved. */
  async trackSave(pendingSave: Promise<unknown>) {
    const visit = this.currentVisit();
    this.pendingVisits.update(visits => [...visits, visit]);
    try {
      await pendingSave;
    } finally {
      this.pendingVisits.update(visits => visits.toSpliced(visits.indexOf(visit), 1));
      const currentVisit = this.currentVisit();
      const hasReturnedToPage = currentVisit !== visit && currentVisit.path === visit.path;
      // The lists of the page were loaded before the form was saved.
      if (hasReturnedToPage) this.serverActions.reloadLists();
    }
  }

  /**
   * Runs `save` and returns its result. If something with the same key is still being saved, for example by a form that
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
   * Duplicates are not dropped silently, because they may be intended: two payments of the same amount, for example.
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
