/** Elements that react to clicks. A click on their content counts as a click on them. */
const controls = 'button, a, input, select, textarea, label, summary, ion-button, [role=application]';
const fields = 'input, select, textarea';

/** The longest time between the two clicks of a double click, in milliseconds. */
export const doubleClickTime = 500;
/**
 * The largest distance between the two clicks of a double click, in pixels. Must be less than the 32 pixels between the
 * rows of a list, where users tick one box after the other.
 */
const maxDistances = { mouse: 10, finger: 16 };

interface Click {
  control: Element | null;
  x: number;
  y: number;
  time: number;
}

/**
 * Ignores the second click of a double click if it hits another element than the first. Many users double-click
 * buttons, and if the first click opens, moves or removes something, the second would press whatever is under the mouse
 * then. The same applies to the Enter key if the focus has moved.
 */
export function ignoreSecondClicks() {
  ignoreSecondPointerClicks();
  ignoreSecondEnterKeys();
}

function ignoreSecondPointerClicks() {
  /** The first click of a possible double click. */
  let firstClick: Click | undefined;
  let isClickIgnored = false;
  let maxDistance = maxDistances.mouse;
  /**
   * The latest `pointerdown` event, which has the exact position of a touch. Browsers move the position of the following
   * `mousedown` towards the nearest control.
   */
  let lastPointerDown: MouseEvent | undefined;

  /** Decides whether a click is ignored. Further clicks in quick succession are compared with the first one too. */
  const checkClick = (event: MouseEvent) => {
    const isMouseDown = event.type === 'mousedown';
    const { clientX: x, clientY: y } = isMouseDown && lastPointerDown ? lastPointerDown : event;
    lastPointerDown = isMouseDown ? undefined : event;
    const click: Click = { control: findControl(event.target), x, y, time: event.timeStamp };

    // A click is checked twice, at `pointerdown` and `mousedown`. If the first event was ignored, so is the second.
    const wasPointerDownIgnored = isMouseDown && isClickIgnored;
    isClickIgnored = wasPointerDownIgnored || (!!firstClick && isStraySecondClick(click, firstClick, maxDistance));
    if (isMouseDown && !isClickIgnored) firstClick = click;
  };

  const extendDoubleClick = (time: number) => {
    // Don't extend the time after an ignored click if the first one hit no control. Otherwise repeated clicks on a
    // button that was disabled at first would be ignored forever.
    if (firstClick && (!isClickIgnored || firstClick.control?.matches(controls))) firstClick.time = time;
  };

  const handlePointerEvent = (event: MouseEvent & Partial<PointerEvent>) => {
    const isFromKeyboardOrScript = event.type === 'click' && !event.detail;
    if (isFromKeyboardOrScript) return;
    if (event.type === 'pointerdown') maxDistance = maxDistances[event.pointerType === 'mouse' ? 'mouse' : 'finger'];

    if (event.type === 'click') extendDoubleClick(event.timeStamp);
    else checkClick(event);
    if (isClickIgnored) cancelEvent(event);
  };
  for (const type of ['pointerdown', 'mousedown', 'click'] as const) {
    addEventListener(type, handlePointerEvent, { capture: true });
  }
}

/** Whether a click is the second one of a double click, and hits another control than the first. */
function isStraySecondClick(click: Click, firstClick: Click, maxDistance: number) {
  const isSecondClick =
    click.time - firstClick.time < doubleClickTime &&
    Math.hypot(click.x - firstClick.x, click.y - firstClick.y) < maxDistance;
  return isSecondClick && click.control !== firstClick.control && !hasMissed(firstClick);
}

function ignoreSecondEnterKeys() {
  let firstEnter: { control: Element; time: number } | undefined;

  const handleKey = (event: KeyboardEvent) => {
    // The user has moved the focus, so the next Enter is intended.
    if (/^(Tab|Escape|Arrow)/.test(event.key)) firstEnter = undefined;
    if (event.key !== 'Enter') return;

    const control = event.target as Element;
    const time = event.timeStamp;
    const isSecondEnter = !!firstEnter && time - firstEnter.time < doubleClickTime;
    if (isSecondEnter && isStraySecondEnter(control, firstEnter!.control)) {
      // Further Enter keys in quick succession are compared with the first one too.
      firstEnter!.time = time;
      cancelEvent(event);
    } else {
      firstEnter = { control, time };
    }
  };
  addEventListener('keydown', handleKey, { capture: true });
}

/** Allows Enter in one field after another, because barcode scanners send it after each code. */
const isStraySecondEnter = (control: Element, firstControl: Element) =>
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

/** Whether the first click hit no control and changed nothing there, so that the second is a new attempt. */
const hasMissed = ({ control, x, y }: Click) =>
  !control?.matches(controls) && findControl(document.elementFromPoint(x, y)) === control;
