import { looksLikeError } from '@app/services/server/response-meaning';
import { post } from '@app/services/server/request';

type Numbers = readonly [string, string, string, string];

/** Changes who may text a SIM; four empty places let nobody. */
export const smsOrder = (simno: string, numbers: Numbers, createdby: string) => {
  const [whitelistNumber1, whitelistNumber2, whitelistNumber3, whitelistNumber4] = numbers;
  const order = { simno, whitelistNumber1, whitelistNumber2, whitelistNumber3, whitelistNumber4 };
  return post('/whitelisting/simsmswhitelisting', order, { createdby });
};

/** Any message is a yes that speaks of no trouble; without one nobody knows. */
export const ordered = (message?: string) => ({
  isSuccess: (answer: unknown, text: string) => (text ? !looksLikeError(answer) : undefined),
  message,
});
