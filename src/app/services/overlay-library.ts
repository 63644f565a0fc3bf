import { Injector } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { doubleClickTime } from './second-clicks';

/**
 * The second click of a double click lands beside what the first has opened. Only what has stood for a moment closes
 * by that, so that nobody misses a message.
 */
function closeLater() {
  const opened = new WeakMap<EventTarget, number>();
  for (const overlay of ['Modal', 'Alert', 'ActionSheet'])
    addEventListener(`ion${overlay}WillPresent`, ({ target, timeStamp }) => opened.set(target!, timeStamp));
  const keepOpen = (click: Event) => {
    const [beside] = click.composedPath() as Element[];
    if (!beside.matches('ion-backdrop')) return;
    // Nor does it take the cursor out of its field, where whoever stays goes on typing.
    click.preventDefault();
    const overlay = (click.target as Element).closest('ion-modal, ion-alert, ion-action-sheet');
    if (overlay && click.timeStamp - (opened.get(overlay) ?? Infinity) < doubleClickTime) click.stopPropagation();
  };
  for (const type of ['mousedown', 'click']) addEventListener(type, keepOpen, { capture: true });
}

export const overlayControllers = (parent: Injector) => {
  closeLater();
  const injector = Injector.create({ providers: [ModalController], parent });
  return {
    alerts: injector.get(AlertController),
    loaders: injector.get(LoadingController),
    modals: injector.get(ModalController),
    toasts: injector.get(ToastController),
  };
};
