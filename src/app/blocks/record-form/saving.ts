import { computed, inject, Injectable, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';

/** The entries that are on their way to a server. Until it has answered, a list on the same page may be an old one. */
@Injectable({ providedIn: 'root' })
export class Saving {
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
}
