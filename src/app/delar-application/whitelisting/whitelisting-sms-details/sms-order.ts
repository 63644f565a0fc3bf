import { textAboutOutcome } from '@app/blocks/server-actions';
import { looksLikeError } from '@app/services/server/response-meaning';
import { post } from '@app/services/server/request';

/**
 * Builds the request that replaces the phone numbers that may text a SIM. Pass four empty strings to remove them all.
 */
export function buildSmsOrder(simno: string, numbers: readonly [string, string, string, string], userId: string) {
  const [whitelistNumber1, whitelistNumber2, whitelistNumber3, whitelistNumber4] = numbers;
  const order = { simno, whitelistNumber1, whitelistNumber2, whitelistNumber3, whitelistNumber4 };
  return post('/whitelisting/simsmswhitelisting', order, { createdby: userId });
}

/**
 * For servers without a fixed success text: any text that doesn't look like an error counts as a success. If there's no
 * text at all, the outcome is unclear.
 */
export const anyNonErrorText = (message?: string) => ({
  isSuccess: (response: unknown, text: string) => (text ? !looksLikeError(response) : 'unclear'),
  message,
  expectedResponse: textAboutOutcome,
});
