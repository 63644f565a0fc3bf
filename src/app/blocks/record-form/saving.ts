import { computed, inject, Injectable, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { Dialogs } from '@app/services/dialogs';
import { ServerActions } from '../server-actions';

/** One opening of a page. */
interface Visit {
  page: string;
}

/** The entries that are on their way to a server. Until it has answered, a list on the same page may be an old one. */
@Injectable({ providedIn: 'root' })
export class Saving {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly router = inject(Router);
  /** What names the entries of forms that take several requests. */
  private readonly names = new Set<string>();
  private readonly visit = signal<Visit>({ page: this.address() });
  /** Where each saving began. */
  private readonly underWay = signal<readonly Visit[]>([]);
  /** Also on a page that was left and opened again meanwhile. */
  readonly isSaving = computed(() => this.underWay().some(({ page }) => page === this.visit().page));

  constructor() {
    this.router.events.subscribe(event => {
      const page = this.address();
      if (event instanceof NavigationEnd && page !== this.visit().page) this.visit.set({ page });
    });
  }

  async track(saving: Promise<unknown>) {
    const begun = this.visit();
    this.underWay.update(all => [...all, begun]);
    try {
      await saving;
    } finally {
      this.underWay.update(all => all.toSpliced(all.indexOf(begun), 1));
      // Who sent the entries has left, and the lists of this page came before the answer.
      const now = this.visit();
      if (now !== begun && now.page === begun.page) this.serverActions.reloadLists();
    }
  }

  /** Saves what is named so, unless another form that was left is still at it. */
  async runExclusively<T>(name: unknown, save: () => Promise<T>) {
    const key = JSON.stringify(name);
    if (this.names.has(key)) {
      this.showDuplicateWarning();
      return undefined;
    }
    this.names.add(key);
    try {
      return await save();
    } finally {
      this.names.delete(key);
    }
  }

  /** It may be another payment of the same amount. */
  showDuplicateWarning() {
    void this.dialogs.showConfirm(
      'The same entries were sent a moment ago, and the server has not answered yet. Please wait for its answer before you save these as well.',
    );
  }

  private address() {
    return this.router.url.split('?')[0];
  }
}
