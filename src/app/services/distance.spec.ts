import { expect, it } from 'vitest';
import { oneDecimal } from './distance';

it.each([
  [857.46, '857.5'],
  ['0', '0'],
  ['', '–'],
  [null, '–'],
])('shows %j kilometres as %s', (kilometres, text) => expect(oneDecimal(kilometres)).toBe(text));
