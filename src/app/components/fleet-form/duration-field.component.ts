import { booleanAttribute, Component, computed, input, model } from '@angular/core';
import { FormValueControl } from '@angular/forms/signals';

/** Lists the numbers from 0 to `maximum` as strings, padded with zeros to at least `minDigits` digits. */
const listNumbers = (maximum: number, minDigits = 1) =>
  Array.from({ length: maximum + 1 }, (_, number) => String(number).padStart(minDigits, '0'));

const dayUnit = { name: 'days', abbreviation: 'd', choices: listNumbers(365) };
const clockUnits = [
  { name: 'hours', abbreviation: 'h', choices: listNumbers(24, 2) },
  { name: 'minutes', abbreviation: 'min', choices: listNumbers(60, 2) },
  { name: 'seconds', abbreviation: 's', choices: listNumbers(60, 2) },
];

/**
 * Form field with a dropdown for each unit of a duration. The value is "hours:minutes:seconds", or
 * "days:hours:minutes:seconds" if `withDays` is set.
 */
@Component({
  selector: 'app-duration-field',
  template: `
    <fieldset [disabled]="disabled()">
      <legend>{{ label() }}</legend>
      @for (unit of units(); track unit.name; let i = $index) {
        <select #field [attr.aria-label]="unit.name" (change)="changeUnit(i, field.value)">
          @if (!unit.choices.includes(unitValues()[i])) {
            <option selected [value]="unitValues()[i]">{{ unitValues()[i] || unit.abbreviation }}</option>
          }
          @for (choice of unit.choices; track choice) {
            <option [value]="choice" [selected]="choice === unitValues()[i]">
              {{ choice }} {{ unit.abbreviation }}
            </option>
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
  /** The selected value for each unit, or an empty string for units missing from the duration. */
  protected readonly unitValues = computed(() => {
    const storedValues = this.value().split(':');
    return this.units().map((_, i) => storedValues[i] ?? '');
  });

  protected changeUnit(index: number, newValue: string) {
    const unitValues = this.unitValues().map((value, i) => (i === index ? newValue : value || '00'));
    this.value.set(unitValues.join(':'));
  }
}
