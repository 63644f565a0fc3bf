import { afterRenderEffect, Directive, ElementRef, inject, input } from '@angular/core';
import { ServerResource } from '@app/services/server-resource';
import { Overlays } from '../overlays';

/**
 * For records that are no list page, and have buttons of their own: a pressed one may have to wait for the next answer, or
 * be gone with its record. Whoever works with the keyboard goes on from there.
 */
@Directive({ selector: '[appRestoreFocus]', host: { '(keydown)': 'note($event)', '(pointerdown)': 'used = []' } })
export class RestoreFocus {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly overlays = inject(Overlays);

  readonly answer = input.required<ServerResource<unknown>>({ alias: 'appRestoreFocus' });

  /** What was last used by a key, and all around it. */
  protected used: HTMLElement[] = [];

  constructor() {
    afterRenderEffect(() => {
      this.answer().value();
      if (!this.answer().loading() && this.used.length) void this.goBack();
    });
  }

  protected note(event: Event) {
    this.used = event.composedPath().filter(place => place instanceof HTMLElement);
  }

  private async goBack() {
    if (!(await this.overlays.hasLostFocus(this.host))) return;
    for (const place of this.used.filter(({ isConnected }) => isConnected)) {
      if (place.tabIndex < 0) place.tabIndex = -1;
      place.focus({ preventScroll: true });
      if (place.matches(':focus')) return;
    }
  }
}
