import { SchemaPath, validate } from '@angular/forms/signals';
import { removeThousandsSeparators } from '@app/services/numbers';

/** A number as forms hold it. Servers and spreadsheets write it in their ways, or leave it out. */
export const toNumberText = (value: unknown) => removeThousandsSeparators(String(value ?? '').trim());

const number = /^-?(\d+\.?\d*|\.\d+)$/;
export const isNumberText = (text: string) => number.test(text);

/**
 * A rule for a form: this text is a number, where there is one. It may have commas of thousands, which a record form
 * takes out of its `numbers` before it sends them.
 */
export const mustBeNumber = (text: SchemaPath<string>) =>
  validate(text, ({ value }) =>
    !value() || isNumberText(toNumberText(value())) ? undefined : { kind: 'number', message: 'Please enter a number' },
  );

/** A rule for an odometer among those `numbers`, which never runs below zero. */
export const mustBeOdometer = (text: SchemaPath<string>) =>
  validate(text, ({ value }) =>
    value().trim().startsWith('-') ? { kind: 'odometer', message: 'Please enter a number' } : undefined,
  );
