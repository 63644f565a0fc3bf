import { amountText } from '@app/blocks/data-grid/column';
import { numberIn } from '@app/services/numbers';

/** A sum that bears its sign when it was earned, too. A text that is no number stays as it came. */
export const signedAmount = (sum: string | number = '') =>
  (numberIn(sum) >= 0 && String(sum).startsWith('+') ? '+' : '') + amountText(sum);
