import { formatAmount } from '@app/blocks/data-grid/column';
import { parseNumber } from '@app/services/numbers';

/** A sum that bears its sign when it was earned, too. A text that is no number stays as it came. */
export const signedAmount = (sum: string | number = '') =>
  (parseNumber(sum) >= 0 && String(sum).startsWith('+') ? '+' : '') + formatAmount(sum);
