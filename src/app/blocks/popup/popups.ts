import { inject, Injectable, Injector, InputSignal, Type } from '@angular/core';
import { warnBeforeUnload } from '@app/services/page-unload';
import { ModalController } from '@app/services/overlay-controllers';
import { Overlays } from '../overlays';
import { Questions } from '../questions';
import { UnsavedPageChanges } from '../unsaved-page-changes';
import { Popup } from './popup';

/** Values for a component's inputs, keyed by input name. */
export type InputsOf<C> = { [K in keyof C as C[K] extends InputSignal<infer _> ? K : never]?: ValueOf<C[K]> };
type ValueOf<I> = I extends InputSignal<infer V> ? V : never;
/** The result type that a component declares with its `popup` property. Defaults to `string`, e.g. for 'saved'. */
type ResultOf<C> = C extends { popup: Popup<infer Result> } ? Result : string;

/** Opens components in popups. */
@Injectable({ providedIn: 'root' })
export class Popups {
  private readonly injector = inject(Injector);
  private readonly modals = inject(ModalController);
  private readonly overlays = inject(Overlays);
  private readonly pageChanges = inject(UnsavedPageChanges);
  private readonly questions = inject(Questions);

  /**
   * Opens a popup, waits until it has closed, and returns its result. Returns `undefined` if there is none, e.g.
   * because the user cancelled.
   */
  async open<C>(component: Type<C>, inputs: InputsOf<C> = {}): Promise<ResultOf<C> | undefined> {
    let modal: HTMLIonModalElement;
    let popupResult: ResultOf<C> | undefined;
    const popup = new Popup<ResultOf<C>>(result => {
      // Keep the result here, because the popup may already be closed by the time its form has been saved.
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
    // Warn about unsaved entries when the user closes or reloads the app. If there's no earlier page in the app, even
    // the browser's back button leaves it instead of closing the popup.
    const stopWarning = warnBeforeUnload(() => popup.isSending() || popup.hasUnsavedChanges());
    // Leaving the page also closes the popup, so ask about its entries too, e.g. if the user types another URL.
    this.pageChanges.forms.add(popup);
    const closesOnNavigation = () => true;
    await this.overlays.show(component, createModal, closesOnNavigation).finally(() => {
      this.pageChanges.forms.delete(popup);
      stopWarning();
    });
    await popup.pendingSave;
    return popupResult;
  }

  /**
   * Whether a popup may close right away. Its own buttons can always close it. A tap outside, Escape and the back
   * button are ignored while a form is being sent, and need confirmation if there are unsaved changes.
   */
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
