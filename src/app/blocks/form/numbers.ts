import { SchemaPath, validate } from '@angular/forms/signals';

/** Takes the commas out of "12,500" and "1,25,000.50". In any other place a comma may mean something else. */
export const withoutCommas = (text: string) =>
  /^-?\d{1,3}(,\d{2,3})*,\d{3}(\.\d*)?$/.test(text) ? text.replaceAll(',', '') : text;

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
