import { looksLikeError } from '@app/services/server/response-meaning';

/** Returns an amount as a string, or `undefined` for a text, which is an error message even if it contains a number. */
export const parseAmount = (answer: unknown) =>
  typeof answer !== 'object' && /\d/.test(String(answer)) && !looksLikeError(answer) ? String(answer) : undefined;

/** Returns the balance from a response, which is either the amount or a record with it. An empty balance means 0. */
export function parseBalance(answer: unknown) {
  const field = Object.entries(answer ?? {}).find(([name]) => /balance|^amount$/i.test(name));
  const balance: unknown = field ? field[1] : answer;
  return balance === null || balance === '' ? '0' : parseAmount(balance);
}
