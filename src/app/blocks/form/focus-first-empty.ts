import { afterNextRender, Directive, ElementRef, inject } from '@angular/core';
import { phoneLayout } from '@app/services/phone/device';

/**
 * Whoever opens a page to fill something in can type at once; but a phone's keyboard would cover half of it, and who is
 * already at work on the page goes on there.
 */
@Directive({ selector: '[appFocusFirstEmpty]' })
export class FocusFirstEmpty {
  constructor() {
    const place = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => {
      if (phoneLayout.matches || place.closest('main')?.matches(':focus-within')) return;
      const fields = [...place.querySelectorAll<HTMLInputElement>('input')];
      (fields.find(({ value }) => !value) ?? fields.at(0))?.focus();
    });
  }
}
