import { booleanAttribute, Component, computed, input, model } from '@angular/core';
import { FormValueControl } from '@angular/forms/signals';

const twoDigitNumbers = (count: number) => Array.from({ length: count }, (_, n) => String(n).padStart(2, '0'));

const dayUnit = { name: 'days', short: 'd', choices: Array.from({ length: 366 }, (_, n) => String(n)) };
const clockUnits = [
  { name: 'hours', short: 'h', choices: twoDigitNumbers(25) },
  { name: 'minutes', short: 'min', choices: twoDigitNumbers(61) },
  { name: 'seconds', short: 's', choices: twoDigitNumbers(61) },
];

/** Field for a duration: "hours:minutes:seconds", or "days:hours:minutes:seconds" if `withDays` is set. */
@Component({
  selector: 'app-duration-field',
  template: `
    <fieldset [disabled]="disabled()">
      <legend>{{ label() }}</legend>
      @for (unit of units(); track unit.name; let i = $index) {
        <select #field [attr.aria-label]="unit.name" (change)="changePart(i, field.value)">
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

  protected readonly units = computed(() => (this.withDays() ? [dayUnit, ...clockUnits] : clockUnits));
  /** Value of each unit; '' if the duration lacks it. */
  protected readonly parts = computed(() => {
    const parts = this.value().split(':');
    return this.units().map((_, i) => parts[i] ?? '');
  });

  protected changePart(index: number, value: string) {
    const parts = this.parts().map((part, i) => (i === index ? value : part || '00'));
    this.value.set(parts.join(':'));
  }
}
