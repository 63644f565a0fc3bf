import { inject, Injectable, InputSignal, Type } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { Overlays } from '../overlays';

/** The inputs of a popup, by their names; a wrong name or value does not compile. */
type InputsOf<C> = { [K in keyof C as C[K] extends InputSignal<infer _> ? K : never]?: ValueOf<C[K]> };
type ValueOf<I> = I extends InputSignal<infer V> ? V : never;

@Injectable({ providedIn: 'root' })
export class Popups {
  private readonly modals = inject(ModalController);
  private readonly overlays = inject(Overlays);

  /** Resolves when the popup has closed: with the word it hands back, or with nothing when it was left. */
  open<C>(component: Type<C>, inputs: InputsOf<C> = {}) {
    return this.openFor<string>(component, inputs);
  }

  /** For popups that hand back more than a word. */
  async openFor<R, C = unknown>(component: Type<C>, inputs: InputsOf<C> = {}): Promise<R | undefined> {
    const create = () => this.modals.create({ component, componentProps: inputs, cssClass: 'popup' });
    const { data } = await this.overlays.show<R>(component, create, () => true);
    return data;
  }

  /** The user may have left the popup already. */
  async close(result?: unknown) {
    await (await this.modals.getTop())?.dismiss(result);
  }
}
