import { DestroyRef, Directive, inject, output } from '@angular/core';

/** How long a press has to last to count as a long press, in milliseconds. */
const holdDelay = 500;

/**
 * Detects taps and long presses. On a long press, some phones fire `contextmenu`, as desktops do for a right click or
 * the menu key. Others fire nothing, so we also time the press ourselves.
 */
@Directive({
  selector: '[appTapOrHold]',
  host: {
    '(pointerdown)': 'startPress($event)',
    '(pointerup)': 'endPress()',
    '(pointercancel)': 'endPress()',
    '(contextmenu)': 'handleContextMenu($event)',
    '(click)': 'handleClick($event)',
  },
})
export class TapOrHold {
  readonly tapped = output();
  readonly held = output();

  private isPressed = false;
  /** Whether the current or last press was a long one. Right clicks count as long presses, too. */
  private isLongPress = false;
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.endPress());
  }

  protected startPress({ button }: PointerEvent) {
    this.isPressed = true;
    this.isLongPress = false;
    const isMainButton = button === 0;
    if (isMainButton) this.timer = setTimeout(() => this.emitHold(), holdDelay);
  }

  protected endPress() {
    this.isPressed = false;
    clearTimeout(this.timer);
  }

  protected handleContextMenu(event: Event) {
    event.preventDefault();
    const hasTimerReportedPress = this.isPressed && this.isLongPress;
    if (!hasTimerReportedPress) this.emitHold();
  }

  protected handleClick({ detail }: MouseEvent) {
    // Clicks triggered by the keyboard have a `detail` of 0.
    const isByPointer = detail > 0;
    // Browsers may also fire `click` at the end of a long press.
    const isEndOfLongPress = isByPointer && this.isLongPress;
    if (!isEndOfLongPress) this.tapped.emit();
  }

  private emitHold() {
    clearTimeout(this.timer);
    this.isLongPress = true;
    this.held.emit();
  }
}
