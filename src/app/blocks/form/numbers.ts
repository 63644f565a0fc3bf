import { SchemaPath, validate } from '@angular/forms/signals';
import { removeThousandsSeparators } from '@app/services/numbers';

/**
 * Formats a number for use in a form: trimmed, without thousands separators, and empty if there's no value. Accepts
 * both numbers and text.
 */
export const toNumberText = (value: unknown) => removeThousandsSeparators(String(value ?? '').trim());

const numberPattern = /^-?(\d+\.?\d*|\.\d+)$/;
export const isNumberText = (text: string) => numberPattern.test(text);

/**
 * Validation rule: the text must be a number or empty. Thousands separators are fine, because record forms remove them
 * from their `numberFields` before sending.
 */
export const mustBeNumber = (text: SchemaPath<string>) =>
  validate(text, ({ value }) =>
    !value() || isNumberText(toNumberText(value())) ? undefined : { kind: 'number', message: 'Please enter a number' },
  );

/**
 * Validation rule: an odometer reading can't be negative. This doesn't check for other invalid numbers, so add the
 * field to `numberFields` as well.
 */
export const mustBeOdometer = (text: SchemaPath<string>) =>
  validate(text, ({ value }) =>
    value().trim().startsWith('-') ? { kind: 'odometer', message: 'Please enter a number' } : undefined,
  );
