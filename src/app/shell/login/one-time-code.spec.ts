import { expect, it } from 'vitest';
import { OneTimeCode } from './one-time-code';

async function sendCode(phoneNumber: string, oneTimeCode = new OneTimeCode()) {
  let sentCode = '';
  await oneTimeCode.send(phoneNumber, async code => {
    sentCode = String(code);
    return true;
  });
  return { oneTimeCode, sentCode };
}

it('a one-time code is valid only for its phone number, until the next code is created', async () => {
  const { oneTimeCode, sentCode } = await sendCode('900');
  expect(sentCode).toMatch(/^[1-9]\d{3}$/);
  expect(oneTimeCode.verify('901', sentCode)).toBe(false);
  expect(oneTimeCode.verify('900', '')).toBe(false);
  expect(oneTimeCode.verify('900', sentCode)).toBe(true);

  await oneTimeCode.send('900', async () => false);
  expect(oneTimeCode.verify('900', sentCode)).toBe(false);
});

it('the newest one-time code stays valid if the response for an older one arrives later', async () => {
  const oneTimeCode = new OneTimeCode();
  let reportFirstDelivery = (_isDelivered: boolean) => {};
  const firstDelivery = new Promise<boolean>(resolve => {
    reportFirstDelivery = resolve;
  });
  const firstSending = oneTimeCode.send('900', () => firstDelivery);
  const { sentCode } = await sendCode('900', oneTimeCode);
  reportFirstDelivery(true);
  await firstSending;
  expect(oneTimeCode.verify('900', sentCode)).toBe(true);
});

it('a one-time code expires after five wrong attempts', async () => {
  const { oneTimeCode, sentCode } = await sendCode('900');
  for (let attempt = 1; attempt <= 4; attempt++) oneTimeCode.verify('900', '1');
  expect(oneTimeCode.verify('900', sentCode)).toBe(true);
  oneTimeCode.verify('900', '1');
  expect(oneTimeCode.verify('900', sentCode)).toBe(false);
  expect(oneTimeCode.phoneNumberWithCode()).toBeUndefined();
});

it('test accounts can log in with their fixed code, even if it is configured as a string', async () => {
  const oneTimeCode = new OneTimeCode();
  await oneTimeCode.send('900', async () => true, '4711');
  expect(oneTimeCode.verify('900', '4711')).toBe(true);
});
