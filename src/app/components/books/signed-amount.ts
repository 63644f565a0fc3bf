import { formatAmount } from '@app/blocks/data-grid/column';
import { parseNumber } from '@app/services/numbers';

/** Formats an amount and keeps the "+" of an income. Text that is not a number is returned unchanged. */
export function signedAmount(amount: string | number = '') {
  const isIncome = parseNumber(amount) >= 0 && String(amount).startsWith('+');
  return (isIncome ? '+' : '') + formatAmount(amount);
}
