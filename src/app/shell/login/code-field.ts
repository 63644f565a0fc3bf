import { afterNextRender, Directive, ElementRef, inject } from '@angular/core';

/** The field for a code from an SMS. It appears once the code is out, and people can type at once. */
@Directive({
  selector: 'ion-input[appCodeField]',
  host: { inputmode: 'numeric', autocomplete: 'one-time-code' },
})
export class CodeField {
  constructor() {
    const field = inject<ElementRef<HTMLIonInputElement>>(ElementRef).nativeElement;
    afterNextRender(async () => (await field.getInputElement()).focus());
  }
}
