import { Component, input } from '@angular/core';

/** A badge with a number, for example beside the name of a tab. It is green, and red for zero. */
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
