import { booleanAttribute, Component, computed, input, model } from '@angular/core';
import { FormValueControl } from '@angular/forms/signals';

const numbers = (count: number) => Array.from({ length: count }, (_, n) => String(n).padStart(2, '0'));

const days = { name: 'days', short: 'd', choices: Array.from({ length: 366 }, (_, n) => String(n)) };
const clock = [
  { name: 'hours', short: 'h', choices: numbers(25) },
  { name: 'minutes', short: 'min', choices: numbers(61) },
  { name: 'seconds', short: 's', choices: numbers(61) },
];

/** A duration as the servers write it, "hours:minutes:seconds", with days in front where they are counted. */
@Component({
  selector: 'app-duration-field',
  template: `
    <fieldset [disabled]="disabled()">
      <legend>{{ label() }}</legend>
      @for (unit of units(); track unit.name; let i = $index) {
        <select #field [attr.aria-label]="unit.name" (change)="change(i, field.value)">
          @if (!unit.choices.includes(parts()[i])) {
            <option selected [value]="parts()[i]">{{ parts()[i] || unit.short }}</option>
          }
          @for (choice of unit.choices; track choice) {
            <option [value]="choice" [selected]="choice === parts()[i]">{{ choice }} {{ unit.short }}</option>
          }
        </select>
      }
    </fieldset>
  `,
  styleUrl: './duration-field.component.css',
})
export class DurationFieldComponent implements FormValueControl<string> {
  readonly label = input.required<string>();
  readonly withDays = input(false, { transform: booleanAttribute });
  readonly value = model('');
  readonly disabled = input(false);

  protected readonly units = computed(() => (this.withDays() ? [days, ...clock] : clock));
  protected readonly parts = computed(() => {
    const parts = this.value().split(':');
    return this.units().map((_, i) => parts[i] ?? '');
  });

  protected change(changed: number, part: string) {
    const parts = this.parts().map((known, i) => (i === changed ? part : known || '00'));
    this.value.set(parts.join(':'));
  }
}
