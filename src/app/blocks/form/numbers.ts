import { SchemaPath, validate } from '@angular/forms/signals';
import { withoutCommas } from '@app/services/numbers';

/** A number as forms hold it. Servers and spreadsheets write it in their ways, or leave it out. */
export const numberText = (value: unknown) => withoutCommas(String(value ?? '').trim());

const number = /^-?(\d+\.?\d*|\.\d+)$/;
export const isNumberText = (text: string) => number.test(text);

/**
 * A rule for a form: this text is a number, where there is one. It may have commas of thousands, which a record form
 * takes out of its `numbers` before it sends them.
 */
export const isNumber = (text: SchemaPath<string>) =>
  validate(text, ({ value }) =>
    !value() || isNumberText(numberText(value())) ? undefined : { kind: 'number', message: 'Please enter a number' },
  );

/** A rule for an odometer among those `numbers`, which never runs below zero. */
export const isOdometer = (text: SchemaPath<string>) =>
  validate(text, ({ value }) =>
    value().trim().startsWith('-') ? { kind: 'odometer', message: 'Please enter a number' } : undefined,
  );
