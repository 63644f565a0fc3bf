import { afterRenderEffect, Directive, ElementRef, inject, input } from '@angular/core';
import { ServerResource } from '@app/services/server-resource';
import { Overlays } from '../overlays';

/**
 * Restores the focus for keyboard users after a resource has reloaded, in case the button they pressed has been
 * disabled or removed. List pages have their own code for this.
 */
@Directive({
  selector: '[appRestoreFocus]',
  host: { '(keydown)': 'rememberFocus($event)', '(pointerdown)': 'focusPath = []' },
})
export class RestoreFocus {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly overlays = inject(Overlays);

  readonly resource = input.required<ServerResource<unknown>>({ alias: 'appRestoreFocus' });

  /**
   * The element inside the host that received the last key press, followed by its ancestors. Cleared when the user
   * clicks or taps inside the host.
   */
  protected focusPath: HTMLElement[] = [];

  constructor() {
    afterRenderEffect(() => {
      this.resource().value();
      if (!this.resource().loading() && this.focusPath.length) void this.restoreFocus();
    });
  }

  protected rememberFocus(event: Event) {
    this.focusPath = event.composedPath().filter(element => element instanceof HTMLElement);
  }

  /**
   * If the focus was lost, returns it to the last used element, or to the closest ancestor that still exists and can be
   * focused.
   */
  private async restoreFocus() {
    if (!(await this.overlays.hasLostFocus(this.host))) return;
    for (const element of this.focusPath.filter(({ isConnected }) => isConnected)) {
      // Looks redundant, but sets the `tabindex` attribute, without which elements such as a `div` can't be focused.
      if (element.tabIndex < 0) element.tabIndex = -1;
      element.focus({ preventScroll: true });
      if (element.matches(':focus')) return;
    }
  }
}
