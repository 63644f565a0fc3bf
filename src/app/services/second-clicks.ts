/** What people press, with all that it holds. */
const controls = 'button, a, input, select, textarea, label, summary, ion-button, [role=application]';
const fields = 'input, select, textarea';

/** The longest time between the two halves of a double click, in milliseconds. */
export const doubleClickTime = 500;
/** The widest way between them, in pixels. The next line of a list is 32 away, and people tick one after the other. */
const drift = { mouse: 10, finger: 16 };

/**
 * People double-click buttons. Where the first click moves, removes or uncovers something, the second one lands on what
 * has come beneath the mouse, and does nothing there. The same holds for the Enter key and what has got the focus.
 */
export function ignoreSecondClicks() {
  let pressed: { control: Element | null; x: number; y: number; at: number } | undefined;
  let isStray = false;
  let reach = drift.mouse;
  /** Browsers move a finger's `mousedown` towards what it meets, so it counts where the finger came down. */
  let down: MouseEvent | undefined;

  /** A hurried hand may click more than twice: all that belongs to what it met first. */
  const judge = (event: MouseEvent) => {
    const { type, target, timeStamp: at } = event;
    const { clientX: x, clientY: y } = (type === 'mousedown' && down) || event;
    down = type === 'pointerdown' ? event : undefined;
    const control = controlOf(target);
    const isSecond = pressed && at - pressed.at < doubleClickTime && Math.hypot(x - pressed.x, y - pressed.y) < reach;
    // A finger is judged as it comes down and again as it goes.
    isStray = (type === 'mousedown' && isStray) || (!!isSecond && control !== pressed!.control && !hasMissed(pressed!));
    if (type === 'mousedown' && !isStray) pressed = { control, x, y, at };
  };

  const onClick = (event: MouseEvent & Partial<PointerEvent>) => {
    // A key clicks too, and so does the app itself.
    if (event.type === 'click' && !event.detail) return;
    if (event.type === 'pointerdown') reach = drift[event.pointerType === 'mouse' ? 'mouse' : 'finger'];
    if (event.type !== 'click') judge(event);
    // Whoever goes on pressing a button that could not be pressed at first would otherwise wait for ever.
    else if (pressed && (!isStray || pressed.control?.matches(controls))) pressed.at = event.timeStamp;
    if (!isStray) return;
    event.stopImmediatePropagation();
    event.preventDefault();
  };
  for (const type of ['pointerdown', 'mousedown', 'click'] as const) addEventListener(type, onClick, { capture: true });

  let entered: { control: Element | null; at: number } | undefined;
  const onKey = (event: KeyboardEvent) => {
    // Whoever goes on to another control means it.
    if (/^(Tab|Escape|Arrow)/.test(event.key)) entered = undefined;
    if (event.key !== 'Enter') return;
    const control = event.target as Element;
    const isSecond = entered && event.timeStamp - entered.at < doubleClickTime && control !== entered.control;
    // Scanners press it in one field after the other.
    const isStray = isSecond && !(control.matches(fields) && entered!.control!.matches(fields));
    entered = { control: isStray ? entered!.control : control, at: event.timeStamp };
    if (!isStray) return;
    event.stopImmediatePropagation();
    event.preventDefault();
  };
  addEventListener('keydown', onKey, { capture: true });
}

/**
 * Outside of controls it is the element itself: cards, charts, and what lies around a popup can be pressed too. A heading
 * counts as a whole, whatever sign has come into it; for a tick box in it, it is the ground beside.
 */
const controlOf = (target: EventTarget | null) =>
  target instanceof Element ? (target.closest(`${controls}, [role=columnheader]`) ?? target) : null;

/** Whoever has hit the ground beside a control clicks again at once, and finds all as it was. */
const hasMissed = ({ control, x, y }: { control: Element | null; x: number; y: number }) =>
  !control?.matches(controls) && controlOf(document.elementFromPoint(x, y)) === control;
