import { looksLikeError } from '@app/services/server/response-meaning';
import { post } from '@app/services/server/request';

type Numbers = readonly [string, string, string, string];

/** Builds the request that replaces the phone numbers that may text a SIM. Four empty strings remove all numbers. */
export const smsOrder = (simno: string, numbers: Numbers, createdby: string) => {
  const [whitelistNumber1, whitelistNumber2, whitelistNumber3, whitelistNumber4] = numbers;
  const order = { simno, whitelistNumber1, whitelistNumber2, whitelistNumber3, whitelistNumber4 };
  return post('/whitelisting/simsmswhitelisting', order, { createdby });
};

/** Accepts any response with a text that doesn't look like an error. Without a text, the result is unknown. */
export const ordered = (message?: string) => ({
  isSuccess: (answer: unknown, text: string) => (text ? !looksLikeError(answer) : undefined),
  message,
});
