import { looksLikeError } from '@app/services/server/response-meaning';

/** Words in its place tell of trouble, some of them with a number. */
export const amountIn = (answer: unknown) =>
  typeof answer !== 'object' && /\d/.test(String(answer)) && !looksLikeError(answer) ? String(answer) : undefined;

/** Some servers send the balance alone, others in a record. Where nothing was paid or billed, they may have none. */
export function balanceIn(answer: unknown) {
  const field = Object.entries(answer ?? {}).find(([name]) => /balance|^amount$/i.test(name));
  const balance: unknown = field ? field[1] : answer;
  return balance === null || balance === '' ? '0' : amountIn(balance);
}
