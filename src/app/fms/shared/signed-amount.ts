import { amountText } from '@app/blocks/data-grid/column';

/** A sum that bears its sign when it was earned, too. */
export const signedAmount = (sum: string | number = '') => (String(sum).startsWith('+') ? '+' : '') + amountText(sum);
