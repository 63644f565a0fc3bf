import { Injector } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { doubleClickTime } from './second-clicks';

/**
 * Ignores clicks on the backdrop right after an overlay has opened, because they were meant for the page: the second
 * click of a double click, for example, would close an alert or popup that the first one has opened. But if the mouse
 * was still where the user has clicked to open a popup or menu, a click somewhere else closes it.
 */
function ignoreEarlyBackdropClicks() {
  const isNear = (a: MouseEvent, b: MouseEvent) => Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY) < 32;
  /** The last click. `undefined` if the mouse has moved away since, and after a tap. */
  let currentClick: PointerEvent | undefined;
  const handlePointerDown = (event: PointerEvent) => {
    currentClick = event.pointerType === 'mouse' ? event : undefined;
  };
  const handlePointerMove = (event: PointerEvent) => {
    if (currentClick && !isNear(event, currentClick)) currentClick = undefined;
  };
  addEventListener('pointerdown', handlePointerDown, { capture: true });
  addEventListener('pointermove', handlePointerMove, { capture: true });

  /** When each overlay has opened, as the time stamp of an event, and the click that has opened it. */
  const openings = new WeakMap<EventTarget, { time: number; click?: PointerEvent }>();
  for (const eventName of ['ionModalWillPresent', 'ionActionSheetWillPresent'])
    addEventListener(eventName, event => openings.set(event.target!, { time: event.timeStamp, click: currentClick }));
  // Alerts also appear without a click. Ignore all early clicks, so that the user can read the message.
  addEventListener('ionAlertWillPresent', event => openings.set(event.target!, { time: event.timeStamp }));

  onBackdropClick(event => {
    const overlay = (event.target as Element).closest('ion-modal, ion-alert, ion-action-sheet');
    if (!overlay) return;
    const opening = openings.get(overlay);
    const isNotPresentedYet = !opening;
    const hasJustOpened = isNotPresentedYet || event.timeStamp - opening.time < doubleClickTime;
    const isClickElsewhere = !!opening?.click && !isNear(event, opening.click);
    if (hasJustOpened && !isClickElsewhere) event.stopPropagation();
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

/**
 * Turns off Ionic's animations of overlays, because the app and the focus would wait for them. Overlays fade in with CSS
 * instead. When they close, only their dark backdrop fades out, so that the page doesn't flash between a popup and the
 * next message.
 */
function replaceAnimations() {
  for (const name of ['Modal', 'Alert', 'ActionSheet', 'Loading', 'Toast'])
    addEventListener(`ion${name}WillPresent`, ({ target }) => Object.assign(target!, { animated: false }));
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
  for (const name of ['Modal', 'Alert', 'ActionSheet', 'Loading'])
    addEventListener(`ion${name}WillDismiss`, ({ target }) => fadeOutBackdrop(target as HTMLElement));
}

/** Shows a backdrop in place of that of a closing overlay, and fades it out. Clicks pass through it. */
function fadeOutBackdrop(overlay: HTMLElement) {
  const style = getComputedStyle(overlay);
  // The overlay itself may still be transparent: the loader is for 0.4 seconds.
  const backdropOpacity = Number(style.opacity) * Number(style.getPropertyValue('--backdrop-opacity'));
  const backdrop = document.createElement('div');
  backdrop.className = 'fading-backdrop';
  // Ionic adds 20,000 or 40,000 to the number of an overlay. Loaders get more than messages, so their backdrop would
  // cover the next message.
  backdrop.style.zIndex = String(20_000 + (Number(style.zIndex) % 20_000));
  overlay.before(backdrop);
  backdrop.animate({ opacity: [backdropOpacity, 0] }, 200).onfinish = () => backdrop.remove();
}

/** Creates Ionic's controllers. Called once, when the overlay library has loaded. */
export const createOverlayControllers = (parent: Injector) => {
  replaceAnimations();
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
