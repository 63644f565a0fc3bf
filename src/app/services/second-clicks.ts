/** Elements that react to clicks. A click on their content counts as a click on them. */
const controls = 'button, a, input, select, textarea, label, summary, ion-button, [role=application]';
const fields = 'input, select, textarea';

/** The longest time between the two clicks of a double click, in milliseconds. */
export const doubleClickTime = 500;
/**
 * The largest distance between the two clicks of a double click, in pixels. Must be less than the 32 pixels between the
 * rows of a list, where users tick one box after the other.
 */
const maxDistance = 16;

/** A press of a mouse button or a finger. */
interface Press {
  control: Element | null;
  x: number;
  y: number;
  time: number;
  /** Whether this press has opened the loader. A second press of the same control would then repeat the action. */
  hasOpenedLoader?: boolean;
}

/**
 * Ignores the second click of a double click if it hits another element than the first. Many users double-click
 * buttons, and if the first click opens, moves or removes something, the second would press whatever is under the mouse
 * then. The same applies to the Enter key and the space bar if the focus has moved. If the first click or key has opened
 * the loader, the second is always ignored, because it would send another request.
 */
export function ignoreSecondClicks() {
  ignoreSecondPointerClicks();
  ignoreSecondKeyPresses();
}

function ignoreSecondPointerClicks() {
  /** The first press of a possible double click. Further presses in quick succession are compared with it too. */
  let firstPress: Press | undefined;
  let isPressIgnored = false;
  /** The `pointerdown` event that belongs to the next `mousedown` event. */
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
    // Without `preventDefault`, which would also suppress `mousedown`.
    if (isPressIgnored) event.stopImmediatePropagation();
  };

  const handleMouseDown = (event: MouseEvent) => {
    // Browsers count the clicks of a double click, and start again at 1 for a separate click. But on iOS, each tap has
    // the number 1.
    const isSeparateClick = lastPointerDown?.pointerType === 'mouse' && event.detail === 1;
    if (isSeparateClick) {
      firstPress = undefined;
      // `pointerdown` has no such number, so it may have been ignored by mistake. Dispatch it again, because maps need
      // it. Without a `firstPress`, this also resets `isPressIgnored`.
      if (isPressIgnored) event.composedPath()[0].dispatchEvent(new PointerEvent('pointerdown', lastPointerDown));
    }
    // After a touch, browsers move the position of `mousedown` towards the nearest control. `pointerdown` has the exact
    // one.
    const press = toPress(event, lastPointerDown);
    lastPointerDown = undefined;
    // `pointerdown` and `mousedown` belong to the same press. If the first one was ignored, so is the second.
    isPressIgnored ||= mustIgnore(press);
    if (isPressIgnored) cancelEvent(event);
    else firstPress = press;
  };

  const handleClick = (event: MouseEvent) => {
    const isFromKeyboardOrScript = !event.detail;
    if (isFromKeyboardOrScript) return;
    // Each click restarts the time for a second press. An ignored click only does so if the first press hit a control.
    // Otherwise repeated clicks on a button that was disabled at first would be ignored forever.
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

/** Whether a press is the second one of a double click, and must not act. */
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
    // The user has moved the focus, so the next press is intended.
    if (/^(Tab|Escape|Arrow)/.test(event.key)) firstControl = undefined;
    // The space bar presses buttons too.
    if (event.key !== 'Enter' && event.key !== ' ') return;

    const control = event.target as Element;
    const isSecondPress = event.timeStamp - lastPressTime < doubleClickTime;
    lastPressTime = event.timeStamp;
    // Further presses in quick succession are compared with the first one too.
    if (firstControl && isSecondPress && mustIgnoreSecondKey(control, firstControl)) cancelEvent(event);
    else firstControl = control;
  };
  // Compare the next press with the loader. So it is ignored even if the same control has the focus again.
  addEventListener('ionLoadingWillPresent', ({ target }) => (firstControl = target as Element));
  // The user has entered or scanned something, so the next press is intended.
  addEventListener('input', () => (firstControl = undefined), { capture: true });
  addEventListener('keydown', handleKey, { capture: true });
}

/**
 * Whether a second press of Enter or the space bar hits another control than the first. Enter in one field after another
 * is allowed, because barcode scanners send it after each code.
 */
const mustIgnoreSecondKey = (control: Element, firstControl: Element) =>
  control !== firstControl && !(control.matches(fields) && firstControl.matches(fields));

function cancelEvent(event: Event) {
  event.stopImmediatePropagation();
  event.preventDefault();
}

/**
 * Returns the control that contains the clicked element. Outside of controls, returns the element itself, because
 * cards, charts and the area around a popup are clickable too. A column heading counts as one control, apart from a
 * checkbox in it.
 */
const findControl = (target: EventTarget | null) =>
  target instanceof Element ? (target.closest(`${controls}, [role=columnheader]`) ?? target) : null;

/** Whether the first press hit no control and changed nothing there, so that the second is a new attempt. */
const hasMissed = ({ control, x, y }: Press) =>
  !control?.matches(controls) && findControl(document.elementFromPoint(x, y)) === control;
