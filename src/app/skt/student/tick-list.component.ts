import { Component, input, model } from '@angular/core';
import { FormValueControl } from '@angular/forms/signals';

/** A list of checkboxes. The value contains the ticked choices. Newly ticked ones are added at the end. */
@Component({
  selector: 'app-tick-list',
  template: `
    <h3>{{ label() }}</h3>
    @for (choice of choices(); track choice) {
      <label class="tick">
        <input type="checkbox" [checked]="value().includes(choice)" (change)="toggle(choice)" />
        {{ textOf()(choice) }}
      </label>
    }
  `,
  styles: `
    h3 {
      color: var(--ink-soft);
      font-size: var(--text-note);
      font-weight: 600;
    }
  `,
  host: { role: 'group', '[attr.aria-label]': 'label()' },
})
export class TickListComponent implements FormValueControl<readonly string[]> {
  readonly label = input.required<string>();
  readonly choices = input.required<readonly string[]>();
  readonly textOf = input<(choice: string) => string>(String);
  readonly value = model<readonly string[]>([]);

  protected toggle(choice: string) {
    const tickedChoices = this.value();
    const isTicked = tickedChoices.includes(choice);
    this.value.set(isTicked ? tickedChoices.filter(ticked => ticked !== choice) : [...tickedChoices, choice]);
  }
}
