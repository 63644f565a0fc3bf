import { afterNextRender, Directive, ElementRef, inject } from '@angular/core';
import { phoneLayout } from '@app/services/phone/device';

/** Whoever opens a page to fill in its form can type at once; but a phone's keyboard would cover half of it. */
@Directive({ selector: 'form[appFirstEmpty]' })
export class FirstEmpty {
  constructor() {
    const form = inject<ElementRef<HTMLFormElement>>(ElementRef).nativeElement;
    afterNextRender(() => {
      const fields = [...form.querySelectorAll<HTMLInputElement>('input')];
      if (!phoneLayout.matches) fields.find(({ value }) => !value)?.focus();
    });
  }
}
