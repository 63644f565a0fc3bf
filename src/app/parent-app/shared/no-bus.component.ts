import { Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { SelectedChild } from './selected-child';

/** Shown in place of the bus if the child doesn't have one, or if no child has been selected. */
@Component({
  selector: 'app-no-bus',
  imports: [RouterLink],
  template: `
    @if (selectedChild.record()) {
      {{ selectedChild.name() }} has no school bus. Please ask the school if that is wrong.
    } @else {
      <a routerLink="/student-dashboard">Choose your child</a>
      first.
    }
  `,
  styles: ':host { display: block; padding: 16px 0; color: var(--ink-soft) }',
})
export class NoBusComponent {
  protected readonly selectedChild = inject(SelectedChild);
}
