/** Elements that react to clicks. A click on their content counts as a click on them. */
const controls = 'button, a, input, select, textarea, label, summary, ion-button, [role=application]';
const fields = 'input, select, textarea';

/** The longest time between the two clicks of a double click, in milliseconds. */
export const doubleClickTime = 500;
/**
 * The largest distance between the two clicks, in pixels. Must be less than the 32 pixels between the rows of a list,
 * where users tick one box after the other.
 */
const drift = { mouse: 10, finger: 16 };

/**
 * Ignores the second click of a double click if it hits another element than the first. Many users double-click
 * buttons, and if the first click opens, moves or removes something, the second would press whatever is under the mouse
 * then. The same applies to the Enter key if the focus has moved.
 */
export function ignoreSecondClicks() {
  let pressed: { control: Element | null; x: number; y: number; at: number } | undefined;
  let isStray = false;
  let reach = drift.mouse;
  /**
   * The last `pointerdown`, for the exact position of a touch: browsers move its `mousedown` towards the nearest
   * control.
   */
  let down: MouseEvent | undefined;

  /** Decides whether a click is ignored. Further clicks in quick succession are compared with the first one too. */
  const judge = (event: MouseEvent) => {
    const { type, target, timeStamp: at } = event;
    const { clientX: x, clientY: y } = (type === 'mousedown' && down) || event;
    down = type === 'pointerdown' ? event : undefined;
    const control = controlOf(target);
    const isSecond = pressed && at - pressed.at < doubleClickTime && Math.hypot(x - pressed.x, y - pressed.y) < reach;
    // A touch is checked twice, at `pointerdown` and `mousedown`. If the first was ignored, so is the second.
    isStray = (type === 'mousedown' && isStray) || (!!isSecond && control !== pressed!.control && !hasMissed(pressed!));
    if (type === 'mousedown' && !isStray) pressed = { control, x, y, at };
  };

  const onClick = (event: MouseEvent & Partial<PointerEvent>) => {
    // Clicks without `detail` come from the keyboard or from scripts.
    if (event.type === 'click' && !event.detail) return;
    if (event.type === 'pointerdown') reach = drift[event.pointerType === 'mouse' ? 'mouse' : 'finger'];
    if (event.type !== 'click') judge(event);
    // Don't extend the time after an ignored click if the first one hit no control. Otherwise repeated clicks on a
    // button that was disabled at first would be ignored forever.
    else if (pressed && (!isStray || pressed.control?.matches(controls))) pressed.at = event.timeStamp;
    if (!isStray) return;
    event.stopImmediatePropagation();
    event.preventDefault();
  };
  for (const type of ['pointerdown', 'mousedown', 'click'] as const) addEventListener(type, onClick, { capture: true });

  let entered: { control: Element | null; at: number } | undefined;
  const onKey = (event: KeyboardEvent) => {
    // The user has moved the focus, so the next Enter is intended.
    if (/^(Tab|Escape|Arrow)/.test(event.key)) entered = undefined;
    if (event.key !== 'Enter') return;
    const control = event.target as Element;
    const isSecond = entered && event.timeStamp - entered.at < doubleClickTime && control !== entered.control;
    // Allow Enter in one field after another, because barcode scanners send it after each code.
    const isStray = isSecond && !(control.matches(fields) && entered!.control!.matches(fields));
    entered = { control: isStray ? entered!.control : control, at: event.timeStamp };
    if (!isStray) return;
    event.stopImmediatePropagation();
    event.preventDefault();
  };
  addEventListener('keydown', onKey, { capture: true });
}

/**
 * Returns the control that contains the clicked element. Outside of controls, returns the element itself, because
 * cards, charts and the area around a popup are clickable too. A column heading counts as one control, apart from a
 * checkbox in it.
 */
const controlOf = (target: EventTarget | null) =>
  target instanceof Element ? (target.closest(`${controls}, [role=columnheader]`) ?? target) : null;

/** Whether the first click hit no control and changed nothing there, so that the second is a new attempt. */
const hasMissed = ({ control, x, y }: { control: Element | null; x: number; y: number }) =>
  !control?.matches(controls) && controlOf(document.elementFromPoint(x, y)) === control;
