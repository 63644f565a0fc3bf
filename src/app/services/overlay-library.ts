import { Injector } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { doubleClickTime } from './second-clicks';

/** How far the mouse must move after an overlay has opened, in pixels, before a click beside the overlay closes it. */
const minMouseMovement = 32;

/**
 * Ignores clicks on the backdrop right after an overlay has opened, because they were meant for the page: the second
 * click of a double click, for example, would close an alert or popup that the first one has opened. Only a mouse that
 * has moved away in the meantime closes the overlay.
 */
function ignoreEarlyBackdropClicks() {
  let lastPointerEvent: PointerEvent | undefined;
  for (const type of ['pointermove', 'pointerdown'] as const)
    addEventListener(type, event => (lastPointerEvent = event), { capture: true, passive: true });

  /** When each overlay has opened, as the time stamp of an event, and the position of the mouse at that time. */
  const openings = new WeakMap<EventTarget, { time: number; pointer?: PointerEvent }>();
  for (const eventName of ['ionModalWillPresent', 'ionAlertWillPresent', 'ionActionSheetWillPresent']) {
    addEventListener(eventName, ({ target, timeStamp }) =>
      openings.set(target!, { time: timeStamp, pointer: lastPointerEvent }),
    );
  }

  const hasMouseMoved = (click: MouseEvent, pointer?: PointerEvent) =>
    !!pointer &&
    lastPointerEvent?.pointerType === 'mouse' &&
    Math.hypot(click.clientX - pointer.clientX, click.clientY - pointer.clientY) > minMouseMovement;

  onBackdropClick(event => {
    const overlay = (event.target as Element).closest('ion-modal, ion-alert, ion-action-sheet');
    if (!overlay) return;
    const opening = openings.get(overlay);
    const isNotPresentedYet = !opening;
    const hasJustOpened = isNotPresentedYet || event.timeStamp - opening.time < doubleClickTime;
    if (hasJustOpened && !hasMouseMoved(event, opening?.pointer)) event.stopPropagation();
  });
}

/** Keeps the focus in the current field when the user clicks on a backdrop, so that the user can continue to type. */
const keepFocusOnBackdropClicks = () => onBackdropClick(event => event.preventDefault());

/** Handles both events of a click on the backdrop of an overlay: `mousedown` and `click`. */
function onBackdropClick(handleClick: (event: MouseEvent) => void) {
  const handleEvent = (event: MouseEvent) => {
    const [clickedElement] = event.composedPath() as Element[];
    if (clickedElement.matches('ion-backdrop')) handleClick(event);
  };
  for (const type of ['mousedown', 'click'] as const) addEventListener(type, handleEvent, { capture: true });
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
