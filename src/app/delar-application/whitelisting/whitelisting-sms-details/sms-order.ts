import { textAboutOutcome } from '@app/blocks/server-actions';
import { looksLikeError } from '@app/services/server/response-meaning';
import { post } from '@app/services/server/request';

/** Builds the request that replaces the phone numbers that may text a SIM. Four empty strings remove all numbers. */
export function buildSmsOrder(simno: string, numbers: readonly [string, string, string, string], userId: string) {
  const [whitelistNumber1, whitelistNumber2, whitelistNumber3, whitelistNumber4] = numbers;
  const order = { simno, whitelistNumber1, whitelistNumber2, whitelistNumber3, whitelistNumber4 };
  return post('/whitelisting/simsmswhitelisting', order, { createdby: userId });
}

/** Accepts any response with a text that doesn't look like an error. Without a text, the result is unknown. */
export const anyNonErrorText = (message?: string) => ({
  isSuccess: (response: unknown, text: string) => (text ? !looksLikeError(response) : 'unclear'),
  message,
  expectedResponse: textAboutOutcome,
});
