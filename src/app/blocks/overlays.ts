import { inject, Injectable } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';

interface Outcome<T> {
  role?: string;
  data?: T;
}

interface Overlay {
  present(): Promise<void>;
  dismiss(): Promise<boolean>;
  onDidDismiss<T>(): Promise<Outcome<T>>;
}

/** Lays popups and questions over the page that they belong to. */
@Injectable({ providedIn: 'root' })
export class Overlays {
  private readonly router = inject(Router);
  private readonly arriving = new Set<unknown>();

  /**
   * Resolves when the overlay has gone, which it does with its page, if `follows` says so. While it is on its way,
   * the second half of a double click asks for the same `name` again, and gets nothing.
   */
  async show<T>(
    name: unknown,
    create: () => Promise<Overlay>,
    follows: (way: NavigationStart) => boolean,
  ): Promise<Outcome<T>> {
    if (this.arriving.has(name)) return {};
    this.arriving.add(name);
    try {
      const overlay = await create();
      const leaving = this.router.events.subscribe(
        event => event instanceof NavigationStart && follows(event) && void overlay.dismiss(),
      );
      const gone = overlay.onDidDismiss<T>().finally(() => leaving.unsubscribe());
      await overlay.present();
      return gone;
    } finally {
      this.arriving.delete(name);
    }
  }
}
