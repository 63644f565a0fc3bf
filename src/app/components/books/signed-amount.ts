import { amountText } from '@app/blocks/data-grid/column';

/** A sum that bears its sign when it was earned, too. A text that is no plain number stays as it came. */
export const signedAmount = (sum: string | number = '') =>
  (Number(sum) >= 0 && String(sum).startsWith('+') ? '+' : '') + amountText(sum);
