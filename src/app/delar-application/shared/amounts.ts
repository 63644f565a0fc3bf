import { looksLikeError } from '@app/services/server/response-meaning';

/**
 * Returns an amount as a string, or `undefined` if the response doesn't look like one, e.g. "No Data" or "Error 500".
 */
export function parseAmount(response: unknown) {
  const isAmount = typeof response !== 'object' && /\d/.test(String(response)) && !looksLikeError(response);
  return isAmount ? String(response) : undefined;
}

/**
 * Reads the balance from a response, which is either the amount itself or an object that contains it. `null` and an
 * empty string count as 0.
 */
export function parseBalance(response: unknown) {
  const balanceField = Object.entries(response ?? {}).find(([key]) => /balance|^amount$/i.test(key));
  const balance: unknown = balanceField ? balanceField[1] : response;
  const isEmpty = balance === null || balance === '';
  return isEmpty ? '0' : parseAmount(balance);
}
