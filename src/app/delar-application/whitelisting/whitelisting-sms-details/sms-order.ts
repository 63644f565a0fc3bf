import { anyMessage, anySuccess } from '@app/blocks/answers';
import { post } from '@app/services/server/request';

type Numbers = readonly [string, string, string, string];

/** Changes who may text a SIM; four empty places let nobody. */
export const smsOrder = (simno: string, numbers: Numbers, createdby: string) => {
  const [whitelistNumber1, whitelistNumber2, whitelistNumber3, whitelistNumber4] = numbers;
  const order = { simno, whitelistNumber1, whitelistNumber2, whitelistNumber3, whitelistNumber4 };
  return post('/whitelisting/simsmswhitelisting', order, { createdby });
};

/** A yes may tell that the month's limit is reached now. */
export const ordered = (say?: string) => ({
  when: (answer: unknown, text: string) => anySuccess.when(answer, text) || anyMessage().when(answer, text),
  say,
});
