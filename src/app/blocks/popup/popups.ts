import { inject, Injectable, Injector, InputSignal, Type } from '@angular/core';
import { warnBeforeUnload } from '@app/services/page-unload';
import { ModalController } from '@app/services/overlay-controllers';
import { Overlays } from '../overlays';
import { Questions } from '../questions';
import { Popup } from './popup';

/** The inputs of a popup, by their names; a wrong name or value does not compile. */
export type InputsOf<C> = { [K in keyof C as C[K] extends InputSignal<infer _> ? K : never]?: ValueOf<C[K]> };
type ValueOf<I> = I extends InputSignal<infer V> ? V : never;
/** The word for what has happened, unless the popup declares another result. */
type ResultOf<C> = C extends { popup: Popup<infer Result> } ? Result : string;

@Injectable({ providedIn: 'root' })
export class Popups {
  private readonly injector = inject(Injector);
  private readonly modals = inject(ModalController);
  private readonly overlays = inject(Overlays);
  private readonly questions = inject(Questions);

  /** Resolves when the popup has closed: with what it hands back, or with nothing when it was left. */
  async open<C>(component: Type<C>, inputs: InputsOf<C> = {}): Promise<ResultOf<C> | undefined> {
    let modal: HTMLIonModalElement;
    let handedBack: ResultOf<C> | undefined;
    const popup = new Popup<ResultOf<C>>(result => {
      handedBack ??= result;
      return modal.dismiss(result);
    });
    const create = async () => {
      modal = await this.modals.create({
        component,
        componentProps: inputs,
        injector: Injector.create({ providers: [{ provide: Popup, useValue: popup }], parent: this.injector }),
        canDismiss: async (_, role) => {
          if (role !== 'backdrop') return true;
          if (popup.isSending()) return false;
          if (!popup.hasUnsavedChanges()) return true;
          void this.askToLeave(popup);
          return false;
        },
      });
      return modal;
    };
    // On the first page after a login, the browser's back button leaves the app.
    const stopAsking = warnBeforeUnload(() => popup.isSending() || popup.hasUnsavedChanges());
    await this.overlays.show(component, create, () => true).finally(stopAsking);
    await popup.pendingSave;
    return handedBack;
  }

  private async askToLeave(popup: Popup<never>) {
    if (await this.questions.confirmLeaving()) await popup.close();
  }
}
