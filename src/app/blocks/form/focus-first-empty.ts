import { afterNextRender, Directive, ElementRef, inject } from '@angular/core';
import { phoneLayout } from '@app/services/phone/device';

/**
 * Focuses the first empty field when the page opens, so that users can start typing right away. If every field is
 * filled in, it focuses the first one. Does nothing if the user is already using the page, or on phones, where the
 * keyboard would cover half of it.
 */
@Directive({ selector: '[appFocusFirstEmpty]' })
export class FocusFirstEmpty {
  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => {
      const isPageInUse = host.closest('main')?.matches(':focus-within');
      if (phoneLayout.matches || isPageInUse) return;
      const fields = [...host.querySelectorAll<HTMLInputElement>('input')];
      const firstEmpty = fields.find(({ value }) => !value);
      (firstEmpty ?? fields.at(0))?.focus();
    });
  }
}
