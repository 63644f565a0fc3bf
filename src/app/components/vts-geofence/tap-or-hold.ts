import { DestroyRef, Directive, inject, output } from '@angular/core';

/**
 * Tells a tap from a finger that stays. Some phones report the latter as a wish for a menu, as desktops do after a
 * right click or the menu key; on others the time has to be counted.
 */
@Directive({
  selector: '[appTapOrHold]',
  host: {
    '(pointerdown)': 'begin($event)',
    '(pointerup)': 'end()',
    '(pointercancel)': 'end()',
    '(contextmenu)': 'menu($event)',
    '(click)': 'click($event)',
  },
})
export class TapOrHold {
  readonly tapped = output();
  readonly held = output();

  private isDown = false;
  private isHeld = false;
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.end());
  }

  protected begin({ button }: PointerEvent) {
    this.isDown = true;
    this.isHeld = false;
    if (button === 0) this.timer = setTimeout(() => this.hold(), 500);
  }

  protected end() {
    this.isDown = false;
    clearTimeout(this.timer);
  }

  protected menu(event: Event) {
    event.preventDefault();
    if (!(this.isDown && this.isHeld)) this.hold();
  }

  /** Letting go of a held element is a click too; that of a key has no detail. */
  protected click({ detail }: MouseEvent) {
    if (!(this.isHeld && detail)) this.tapped.emit();
  }

  private hold() {
    clearTimeout(this.timer);
    this.isHeld = true;
    this.held.emit();
  }
}
