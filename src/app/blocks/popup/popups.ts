import { inject, Injectable, InputSignal, Type } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';

/** The inputs of a popup, by their names; a wrong name or value does not compile. */
type InputsOf<C> = { [K in keyof C as C[K] extends InputSignal<infer _> ? K : never]?: ValueOf<C[K]> };
type ValueOf<I> = I extends InputSignal<infer V> ? V : never;

@Injectable({ providedIn: 'root' })
export class Popups {
  private readonly modals = inject(ModalController);
  private readonly router = inject(Router);

  /** Resolves when the popup has closed: with the word it hands back, or with nothing when it was left. */
  open<C>(component: Type<C>, inputs: InputsOf<C> = {}) {
    return this.openFor<string>(component, inputs);
  }

  /** For popups that hand back more than a word. */
  async openFor<R, C = unknown>(component: Type<C>, inputs: InputsOf<C> = {}): Promise<R | undefined> {
    const modal = await this.modals.create({ component, componentProps: inputs, cssClass: 'popup' });
    // Whoever goes to another page, with the browser's back button too, leaves the popup.
    const leaving = this.router.events.subscribe(event => event instanceof NavigationStart && void modal.dismiss());
    await modal.present();
    const { data } = await modal.onDidDismiss<R>();
    leaving.unsubscribe();
    return data;
  }

  async close(result?: unknown) {
    await this.modals.dismiss(result);
  }
}
