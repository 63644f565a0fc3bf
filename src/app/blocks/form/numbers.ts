import { SchemaPath, validate } from '@angular/forms/signals';
import { removeThousandsSeparators } from '@app/services/numbers';

/**
 * Converts a number from a server, a spreadsheet or a text field to the text that forms use: without blanks and
 * thousands separators, and empty if there is none.
 */
export const toNumberText = (value: unknown) => removeThousandsSeparators(String(value ?? '').trim());

const numberPattern = /^-?(\d+\.?\d*|\.\d+)$/;
export const isNumberText = (text: string) => numberPattern.test(text);

/**
 * Form rule: the text must be a number or empty. Thousands separators are allowed, because a record form removes them
 * from its `numberFields` before sending.
 */
export const mustBeNumber = (text: SchemaPath<string>) =>
  validate(text, ({ value }) =>
    !value() || isNumberText(toNumberText(value())) ? undefined : { kind: 'number', message: 'Please enter a number' },
  );

/** Form rule: an odometer reading must not be negative. Add it to the `numberFields` as well. */
export const mustBeOdometer = (text: SchemaPath<string>) =>
  validate(text, ({ value }) =>
    value().trim().startsWith('-') ? { kind: 'odometer', message: 'Please enter a number' } : undefined,
  );
