/** Clickable elements. A click on anything inside them counts as a click on the element itself. */
const controls = 'button, a, input, select, textarea, label, summary, ion-button, [role=application]';
const fields = 'input, select, textarea';

/** Maximum time between the two clicks of a double click, in milliseconds. */
export const doubleClickTime = 500;
/**
 * Maximum distance between the two clicks of a double click, in pixels. Must be less than the height of a list row
 * (`--control`), so that users can quickly tick one checkbox after another.
 */
const maxDistance = 16;

/** A mouse press or a tap. */
interface Press {
  control: Element | null;
  x: number;
  y: number;
  time: number;
  /**
   * Whether the loader has opened since this press, most likely because of it. Pressing the same control again would
   * then repeat the action.
   */
  hasOpenedLoader?: boolean;
}

/**
 * Ignores the second click of a double click if it hits a different element from the first. Many users double-click
 * buttons, and if the first click opens, moves or removes something, the second one would press whatever is under the
 * mouse by then. The same goes for pressing Enter or the space bar twice if the focus has moved in between.
 *
 * If the first click or key press opened the loader, we also ignore a second one on the same element, because it would
 * send another request.
 */
export function ignoreSecondClicks() {
  ignoreSecondPointerClicks();
  ignoreSecondKeyPresses();
}

function ignoreSecondPointerClicks() {
  /**
   * The last press that we didn't ignore. It may be the first one of a double click, so we compare each new press with
   * it.
   */
  let firstPress: Press | undefined;
  let isPressIgnored = false;
  /** The latest `pointerdown` event, until its `mousedown` event follows. */
  let lastPointerDown: PointerEvent | undefined;

  const toPress = (event: MouseEvent, { clientX: x, clientY: y } = event): Press => ({
    control: findControl(event.target),
    x,
    y,
    time: event.timeStamp,
  });
  const mustIgnore = (press: Press) => !!firstPress && mustIgnoreSecondPress(press, firstPress);

  const handlePointerDown = (event: PointerEvent) => {
    lastPointerDown = event;
    isPressIgnored = mustIgnore(toPress(event));
    // Don't call `preventDefault` here, because that would also suppress `mousedown`.
    if (isPressIgnored) event.stopImmediatePropagation();
  };

  const handleMouseDown = (event: MouseEvent) => {
    // `detail` counts the clicks of a double click, and starts again at 1 for a separate click. We can only rely on
    // this for the mouse, because on iOS, it's 1 for every tap.
    const isSeparateClick = lastPointerDown?.pointerType === 'mouse' && event.detail === 1;
    if (isSeparateClick) {
      firstPress = undefined;
      // `pointerdown` events don't have this count, so we may have ignored one by mistake. Dispatch it again, because
      // maps need it. This also resets `isPressIgnored`, since there is no `firstPress` at this point.
      if (isPressIgnored) event.composedPath()[0].dispatchEvent(new PointerEvent('pointerdown', lastPointerDown));
    }
    // After a tap, browsers may move the position of `mousedown` to the nearest control, so use the exact position from
    // `pointerdown`.
    const press = toPress(event, lastPointerDown);
    lastPointerDown = undefined;
    // If we ignored the `pointerdown` event of this press, ignore its `mousedown` event too.
    isPressIgnored ||= mustIgnore(press);
    if (isPressIgnored) cancelEvent(event);
    else firstPress = press;
  };

  const handleClick = (event: MouseEvent) => {
    const isFromKeyboardOrScript = !event.detail;
    if (isFromKeyboardOrScript) return;
    // Each click restarts the double-click time, but an ignored click only does so if the first press hit a control.
    // Otherwise, if the user kept clicking a button that was disabled at first, we'd ignore those clicks forever.
    const hasFirstPressHitControl = !!firstPress?.control?.matches(controls);
    const restartsDoubleClickTime = !isPressIgnored || hasFirstPressHitControl;
    if (firstPress && restartsDoubleClickTime) firstPress.time = event.timeStamp;
    if (isPressIgnored) cancelEvent(event);
  };

  addEventListener('ionLoadingWillPresent', () => {
    if (firstPress) firstPress.hasOpenedLoader = true;
  });
  addEventListener('pointerdown', handlePointerDown, { capture: true });
  addEventListener('mousedown', handleMouseDown, { capture: true });
  addEventListener('click', handleClick, { capture: true });
}

/** Whether a press is the second one of a double click and has to be ignored. */
function mustIgnoreSecondPress(press: Press, firstPress: Press) {
  const isSecondPress =
    press.time - firstPress.time < doubleClickTime &&
    Math.hypot(press.x - firstPress.x, press.y - firstPress.y) < maxDistance;
  if (!isSecondPress) return false;
  return firstPress.hasOpenedLoader || (press.control !== firstPress.control && !hasMissed(firstPress));
}

function ignoreSecondKeyPresses() {
  let firstControl: Element | undefined;
  let lastPressTime = -Infinity;

  const handleKey = (event: KeyboardEvent) => {
    // These keys move the focus, so the next press is intentional.
    if (/^(Tab|Escape|Arrow)/.test(event.key)) firstControl = undefined;
    // Both Enter and the space bar press buttons.
    if (event.key !== 'Enter' && event.key !== ' ') return;

    const control = event.target as Element;
    const isSecondPress = event.timeStamp - lastPressTime < doubleClickTime;
    lastPressTime = event.timeStamp;
    // If we ignore a press, keep `firstControl`, so that we compare any further quick presses with it too.
    if (firstControl && isSecondPress && mustIgnoreSecondKey(control, firstControl)) cancelEvent(event);
    else firstControl = control;
  };
  // When the loader opens, compare the next press with the loader. That way, we ignore the press even if the focus has
  // returned to the same control.
  addEventListener('ionLoadingWillPresent', ({ target }) => (firstControl = target as Element));
  // The user has typed or scanned something in the meantime, so the next press is intentional.
  addEventListener('input', () => (firstControl = undefined), { capture: true });
  addEventListener('keydown', handleKey, { capture: true });
}

/**
 * Whether to ignore a quick second press of Enter or the space bar. We do if it hits a different control from the first
 * press, unless both are fields: barcode scanners send Enter after each code.
 */
const mustIgnoreSecondKey = (control: Element, firstControl: Element) =>
  control !== firstControl && !(control.matches(fields) && firstControl.matches(fields));

function cancelEvent(event: Event) {
  event.stopImmediatePropagation();
  event.preventDefault();
}

/**
 * Returns the control that contains the clicked element. Outside of controls, returns the element itself, because
 * cards, charts and the area around a popup are clickable too. A column heading counts as a single element, except for
 * any controls inside it, such as a checkbox.
 */
const findControl = (target: EventTarget | null) =>
  target instanceof Element ? (target.closest(`${controls}, [role=columnheader]`) ?? target) : null;

/**
 * Whether the first press missed all controls and didn't change what's at that position. In that case, the second press
 * is a new attempt.
 */
const hasMissed = ({ control, x, y }: Press) =>
  !control?.matches(controls) && findControl(document.elementFromPoint(x, y)) === control;
