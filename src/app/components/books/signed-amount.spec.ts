import { expect, it } from 'vitest';
import { signedAmount } from './signed-amount';

it.each([
  ['+1234.5', '+1,234.50'],
  ['-20', '-20.00'],
  ['+1,234.50', '+1,234.50'],
  ['+ 50', '+ 50'],
])('the amount %s is shown as %s', (amount, text) => expect(signedAmount(amount)).toBe(text));
