import { Component, inject } from '@angular/core';
import { ChosenChild } from './chosen-child';

/** Stands where something of the bus would. */
@Component({
  selector: 'app-no-bus',
  template: `{{ child.name() }} has no school bus. Please ask the school if that is wrong.`,
  styles: ':host { display: block; padding: 16px 0; color: var(--ink-soft) }',
})
export class NoBusComponent {
  protected readonly child = inject(ChosenChild);
}
