import { Component, computed, input } from '@angular/core';
import { OrDashPipe } from '@app/services/missing-values';

/** Lists all fields of a record with their names. Works for any record, even if we don't know its fields in advance. */
@Component({
  selector: 'app-record-details',
  imports: [OrDashPipe],
  template: `
    @if (fields(); as fields) {
      <dl>
        @for (field of fields; track $index) {
          <div [class.nested]="isRecord(field.value)">
            <dt>{{ field.name }}</dt>
            <dd><app-record-details [record]="field.value" /></dd>
          </div>
        }
      </dl>
    } @else {
      {{ record() | orDash }}
    }
  `,
  styleUrl: './record-details.component.css',
})
export class RecordDetailsComponent {
  readonly record = input.required<unknown>();

  protected readonly isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null;

  protected readonly fields = computed(() => {
    const record = this.record();
    if (!this.isRecord(record)) return undefined;
    // Array items have no names, so number them from 1.
    const getName = (key: string) => (Array.isArray(record) ? String(Number(key) + 1) : humanizeKey(key));
    return Object.entries(record).map(([key, value]: [string, unknown]) => ({ name: getName(key), value }));
  });
}

const isAbbreviation = (word: string) => /^[A-Z]{2,}$/.test(word);

/** Turns a key into a label, e.g. "lastUpdDate" into "Last upd date". Abbreviations such as "IMEI" stay in capitals. */
export const humanizeKey = (key: string) => {
  const words = key
    .replace(/[_-]+/g, ' ')
    .replace(/([a-z\d])([A-Z])/g, '$1 $2')
    .split(' ')
    .map(word => (isAbbreviation(word) ? word : word.toLowerCase()))
    .join(' ')
    .trim();
  return words.charAt(0).toUpperCase() + words.slice(1);
};
