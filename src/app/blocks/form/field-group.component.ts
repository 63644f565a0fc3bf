import { Component, input } from '@angular/core';

/** A section of a form. Shows a heading and arranges the fields in columns. */
@Component({
  selector: 'app-field-group',
  template: `
    <h2>{{ heading() }}</h2>
    <ng-content />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(240px, 100%), 1fr));
      align-items: start;
      gap: 16px;
      min-width: 0;
    }
    h2 {
      grid-column: 1 / -1;
    }
  `,
  host: { class: 'panel', role: 'group', '[attr.aria-label]': 'heading()' },
})
export class FieldGroupComponent {
  readonly heading = input.required<string>();
}
