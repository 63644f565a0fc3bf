import { formatAmount } from '@app/blocks/data-grid/column';
import { parseNumber } from '@app/services/numbers';

/**
 * Formats an amount for display, keeping the "+" that marks income or a profit. Non-numeric text is returned unchanged,
 * and a missing amount becomes a dash.
 */
export function formatSignedAmount(amount: string | number = '') {
  const isIncome = parseNumber(amount) >= 0 && String(amount).startsWith('+');
  return (isIncome ? '+' : '') + formatAmount(amount);
}
