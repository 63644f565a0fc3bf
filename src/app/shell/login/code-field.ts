import { afterNextRender, Directive, ElementRef, inject } from '@angular/core';

/** The field for a code from an SMS. It appears once the code is out, and people can type at once. */
@Directive({ selector: 'app-input[appCodeField]' })
export class CodeField {
  constructor() {
    const field = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => field.querySelector('input')!.focus());
  }
}
