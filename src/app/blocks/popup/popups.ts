import { inject, Injectable, Injector, InputSignal, Type } from '@angular/core';
import { warnBeforeUnload } from '@app/services/page-unload';
import { ModalController } from '@app/services/overlay-controllers';
import { Overlays } from '../overlays';
import { Questions } from '../questions';
import { Popup } from './popup';

/** The inputs of a component with the types of their values. */
export type InputsOf<C> = { [K in keyof C as C[K] extends InputSignal<infer _> ? K : never]?: ValueOf<C[K]> };
type ValueOf<I> = I extends InputSignal<infer V> ? V : never;
/** The result that a component declares with its `popup`. By default a text such as 'saved'. */
type ResultOf<C> = C extends { popup: Popup<infer Result> } ? Result : string;

/** Opens components in popups. */
@Injectable({ providedIn: 'root' })
export class Popups {
  private readonly injector = inject(Injector);
  private readonly modals = inject(ModalController);
  private readonly overlays = inject(Overlays);
  private readonly questions = inject(Questions);

  /** Opens a popup and waits until it is closed. Returns its result; `undefined` if the user has cancelled. */
  async open<C>(component: Type<C>, inputs: InputsOf<C> = {}): Promise<ResultOf<C> | undefined> {
    let modal: HTMLIonModalElement;
    let popupResult: ResultOf<C> | undefined;
    const popup = new Popup<ResultOf<C>>(result => {
      // Stored here, because the popup may already be closed when its form has been saved.
      popupResult ??= result;
      return modal.dismiss(result);
    });
    const createModal = async () => {
      modal = await this.modals.create({
        component,
        componentProps: inputs,
        injector: Injector.create({ providers: [{ provide: Popup, useValue: popup }], parent: this.injector }),
        canDismiss: async (_, role) => this.canDismiss(popup, role),
      });
      return modal;
    };
    // Warn about unsaved entries: on the first page after a login, the back button leaves the app instead of closing
    // the popup.
    const stopWarning = warnBeforeUnload(() => popup.isSending() || popup.hasUnsavedChanges());
    const closesOnNavigation = () => true;
    await this.overlays.show(component, createModal, closesOnNavigation).finally(stopWarning);
    await popup.pendingSave;
    return popupResult;
  }

  /** Whether a popup may close at once. If it has unsaved changes, the user is asked first, and it closes later. */
  private canDismiss(popup: Popup<never>, role?: string) {
    const isByUser = role === 'backdrop';
    if (!isByUser) return true;
    if (popup.isSending()) return false;
    if (!popup.hasUnsavedChanges()) return true;
    void this.closeAfterQuestion(popup);
    return false;
  }

  private async closeAfterQuestion(popup: Popup<never>) {
    if (await this.questions.confirmLeaving()) await popup.close();
  }
}
