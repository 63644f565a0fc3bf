import { afterNextRender, Directive, ElementRef, inject } from '@angular/core';

/** Focuses the field for the SMS code as soon as it appears, so that the user can type the code right away. */
@Directive({ selector: 'app-input[appCodeField]' })
export class CodeField {
  constructor() {
    const field = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => field.querySelector('input')!.focus());
  }
}
