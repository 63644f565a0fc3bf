import { looksLikeError } from '@app/services/server/response-meaning';

/** Returns an amount as a string, or `undefined` for an error message, even if the message contains a number. */
export function parseAmount(response: unknown) {
  const isAmount = typeof response !== 'object' && /\d/.test(String(response)) && !looksLikeError(response);
  return isAmount ? String(response) : undefined;
}

/** Returns the balance from a response: either the amount itself or an object with the amount. Empty means 0. */
export function parseBalance(response: unknown) {
  const balanceField = Object.entries(response ?? {}).find(([key]) => /balance|^amount$/i.test(key));
  const balance: unknown = balanceField ? balanceField[1] : response;
  const isEmpty = balance === null || balance === '';
  return isEmpty ? '0' : parseAmount(balance);
}
