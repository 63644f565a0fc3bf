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
  /** When each overlay has opened, as the time stamp of an event. */
  const openingTimes = new WeakMap<EventTarget, number>();
  for (const eventName of ['ionModalWillPresent', 'ionAlertWillPresent', 'ionActionSheetWillPresent']) {
    addEventListener(eventName, ({ target, timeStamp }) => openingTimes.set(target!, timeStamp));
  }

  onBackdropClick(event => {
    const overlay = (event.target as Element).closest('ion-modal, ion-alert, ion-action-sheet');
    if (!overlay) return;
    const openingTime = openingTimes.get(overlay);
    const isNotPresentedYet = openingTime === undefined;
    const hasJustOpened = isNotPresentedYet || event.timeStamp - openingTime < doubleClickTime;
    if (hasJustOpened) event.stopPropagation();
  });
}

/** Keeps the focus in the current field when the user clicks on a backdrop, so that the user can continue to type. */
const keepFocusOnBackdropClicks = () => onBackdropClick(event => event.preventDefault());

/** Handles both events of a click on the backdrop of an overlay: `mousedown` and `click`. */
function onBackdropClick(handleClick: (event: Event) => void) {
  const handleEvent = (event: Event) => {
    const [clickedElement] = event.composedPath() as Element[];
    if (clickedElement.matches('ion-backdrop')) handleClick(event);
  };
  for (const type of ['mousedown', 'click']) addEventListener(type, handleEvent, { capture: true });
}

/** Creates Ionic's controllers. Called once, when the overlay library has loaded. */
export const createOverlayControllers = (parent: Injector) => {
  ignoreEarlyBackdropClicks();
  keepFocusOnBackdropClicks();
  // Ionic provides the other controllers to the whole app, but not `ModalController`.
  const injector = Injector.create({ providers: [ModalController], parent });
  return {
    alerts: injector.get(AlertController),
    loaders: injector.get(LoadingController),
    modals: injector.get(ModalController),
    toasts: injector.get(ToastController),
  };
};
