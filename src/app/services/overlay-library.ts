import { Injector } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { doubleClickTime } from './second-clicks';

/**
 * Ignores clicks on the backdrop right after an overlay has opened, because they were meant for the page. Otherwise,
 * the second click of a double click would close the alert or popup that the first one opened.
 *
 * There's one exception: if the mouse was still where the user had clicked when a popup or menu opened, an early click
 * somewhere else does close it.
 */
function ignoreEarlyBackdropClicks() {
  const isNear = (a: MouseEvent, b: MouseEvent) => Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY) < 32;
  /**
   * The last mouse click. `undefined` if the mouse has moved away since then, or if the user tapped the screen instead.
   */
  let currentClick: PointerEvent | undefined;
  const handlePointerDown = (event: PointerEvent) => {
    currentClick = event.pointerType === 'mouse' ? event : undefined;
  };
  const handlePointerMove = (event: PointerEvent) => {
    if (currentClick && !isNear(event, currentClick)) currentClick = undefined;
  };
  addEventListener('pointerdown', handlePointerDown, { capture: true });
  addEventListener('pointermove', handlePointerMove, { capture: true });

  /**
   * When each overlay opened, as an event timestamp, and what `currentClick` was at that moment. Alerts have no
   * `click`.
   */
  const openings = new WeakMap<EventTarget, { time: number; click?: PointerEvent }>();
  for (const eventName of ['ionModalWillPresent', 'ionActionSheetWillPresent'])
    addEventListener(eventName, event => openings.set(event.target!, { time: event.timeStamp, click: currentClick }));
  // Alerts can also appear without a click. Leave out `click`, so that we ignore all early clicks and the user gets to
  // read the message.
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

/** Keeps the focus in the current field when the user clicks on a backdrop, so that they can carry on typing. */
const keepFocusOnBackdropClicks = () => onBackdropClick(event => event.preventDefault());

/** Calls `handleClick` for both `mousedown` and `click` events on an overlay's backdrop. */
function onBackdropClick(handleClick: (event: MouseEvent) => void) {
  const handleEvent = (event: MouseEvent) => {
    const [clickedElement] = event.composedPath() as Element[];
    if (clickedElement.matches('ion-backdrop')) handleClick(event);
  };
  for (const type of ['mousedown', 'click'] as const) addEventListener(type, handleEvent, { capture: true });
}

/**
 * Turns off Ionic's overlay animations, because both the app and the keyboard focus would have to wait for them.
 * Overlays fade in with CSS instead. When one closes, only its dark backdrop fades out, so that the page doesn't flash
 * between a popup and the next message.
 */
function replaceAnimations() {
  for (const name of ['Modal', 'Alert', 'ActionSheet', 'Loading', 'Toast'])
    addEventListener(`ion${name}WillPresent`, ({ target }) => Object.assign(target!, { animated: false }));
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
  for (const name of ['Modal', 'Alert', 'ActionSheet', 'Loading'])
    addEventListener(`ion${name}WillDismiss`, ({ target }) => fadeOutBackdrop(target as HTMLElement));
}

/** Replaces a closing overlay's backdrop with a copy that fades out. Clicks pass through the copy. */
function fadeOutBackdrop(overlay: HTMLElement) {
  const style = getComputedStyle(overlay);
  // The overlay itself may still be transparent, as the loader is for the first 0.4 seconds.
  const backdropOpacity = Number(style.opacity) * Number(style.getPropertyValue('--backdrop-opacity'));
  const backdrop = document.createElement('div');
  backdrop.className = 'fading-backdrop';
  // Ionic numbers its overlays and adds 20,000 to get the `z-index`, or 40,000 for loaders. We always add 20,000,
  // because a loader's backdrop would otherwise cover the next message.
  backdrop.style.zIndex = String(20_000 + (Number(style.zIndex) % 20_000));
  overlay.before(backdrop);
  backdrop.animate({ opacity: [backdropOpacity, 0] }, 200).onfinish = () => backdrop.remove();
}

/**
 * Creates Ionic's controllers and adds the event listeners for all overlays. Called once, when the overlay library has
 * loaded.
 */
export const createOverlayControllers = (parent: Injector) => {
  replaceAnimations();
  ignoreEarlyBackdropClicks();
  keepFocusOnBackdropClicks();
  // Ionic provides the other controllers in the root injector, but not `ModalController`.
  const injector = Injector.create({ providers: [ModalController], parent });
  return {
    alerts: injector.get(AlertController),
    loaders: injector.get(LoadingController),
    modals: injector.get(ModalController),
    toasts: injector.get(ToastController),
  };
};
