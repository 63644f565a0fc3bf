import { computed, inject, Injectable, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { Dialogs } from '@app/services/dialogs';

/** The entries that are on their way to a server. Until it has answered, a list on the same page may be an old one. */
@Injectable({ providedIn: 'root' })
export class Saving {
  private readonly dialogs = inject(Dialogs);
  /** What names the entries of forms that take several requests. */
  private readonly names = new Set<string>();
  private readonly underWay = signal<readonly Promise<unknown>[]>([]);
  readonly isUnderWay = computed(() => this.underWay().length > 0);

  constructor() {
    // The next page asks for lists of its own.
    inject(Router).events.subscribe(event => event instanceof NavigationEnd && this.underWay.set([]));
  }

  async follow(saving: Promise<unknown>) {
    this.underWay.update(all => [...all, saving]);
    try {
      await saving;
    } finally {
      this.underWay.update(all => all.filter(other => other !== saving));
    }
  }

  /** Saves what is named so, unless another form that was left is still at it. */
  async once<T>(name: unknown, save: () => Promise<T>) {
    const key = JSON.stringify(name);
    if (this.names.has(key)) {
      this.refuseTwin();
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
  refuseTwin() {
    void this.dialogs.showConfirm(
      'The same was sent a moment ago, and the server has not answered yet. Please wait for its answer before you save this too.',
    );
  }
}
