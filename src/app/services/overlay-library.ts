import { Injector } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { doubleClickTime } from './second-clicks';

/**
 * Ignores clicks on the backdrop right after an overlay has opened. Otherwise the second click of a double click would
 * close an alert or popup that the first one has opened.
 */
function ignoreEarlyBackdropClicks() {
  const openedAt = new WeakMap<EventTarget, number>();
  for (const overlay of ['Modal', 'Alert', 'ActionSheet'])
    addEventListener(`ion${overlay}WillPresent`, ({ target, timeStamp }) => openedAt.set(target!, timeStamp));
  const keepOpen = (click: Event) => {
    const [clickedElement] = click.composedPath() as Element[];
    if (!clickedElement.matches('ion-backdrop')) return;
    // Keep the focus in the current field, so that the user can continue to type.
    click.preventDefault();
    const overlay = (click.target as Element).closest('ion-modal, ion-alert, ion-action-sheet');
    if (overlay && click.timeStamp - (openedAt.get(overlay) ?? Infinity) < doubleClickTime) click.stopPropagation();
  };
  for (const type of ['mousedown', 'click']) addEventListener(type, keepOpen, { capture: true });
}

export const overlayControllers = (parent: Injector) => {
  ignoreEarlyBackdropClicks();
  const injector = Injector.create({ providers: [ModalController], parent });
  return {
    alerts: injector.get(AlertController),
    loaders: injector.get(LoadingController),
    modals: injector.get(ModalController),
    toasts: injector.get(ToastController),
  };
};
