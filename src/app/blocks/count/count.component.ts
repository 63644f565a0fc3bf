import { Component, input } from '@angular/core';

/** A badge with a number, for example next to a tab's name. It's red for zero, and green otherwise. */
@Component({
  selector: 'app-count',
  template: '{{ value() }}',
  host: { '[class.none]': 'value() === "0"' },
  styles: `
    :host {
      display: inline-block;
      min-width: 20px;
      margin-left: 4px;
      padding: 0 6px;
      border-radius: 10px;
      background: var(--success);
      color: white;
      font: 600 var(--text-small) / 20px var(--font);
      text-align: center;
    }

    :host(.none) {
      background: var(--danger);
    }
  `,
})
export class CountComponent {
  readonly value = input.required<string>();
}
