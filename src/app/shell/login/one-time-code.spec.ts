import { expect, it } from 'vitest';
import { OneTimeCode } from './one-time-code';

async function sent(number: string, code = new OneTimeCode()) {
  let text = '';
  await code.send(number, async made => !!(text = String(made)));
  return { code, text };
}

it('a one-time code is valid only for its phone number, until the next code is created', async () => {
  const { code, text } = await sent('900');
  expect(text).toMatch(/^[1-9]\d{3}$/);
  expect([code.isRight('901', text), code.isRight('900', ''), code.isRight('900', text)]).toEqual([false, false, true]);

  await code.send('900', async () => false);
  expect(code.isRight('900', text)).toBe(false);
});

it('the newest one-time code stays valid if the response for an older one arrives later', async () => {
  const code = new OneTimeCode();
  let answer = (_: boolean) => {};
  const late = code.send('900', () => new Promise<boolean>(resolve => (answer = resolve)));
  const { text } = await sent('900', code);
  answer(true);
  await late;
  expect(code.isRight('900', text)).toBe(true);
});

it('a one-time code expires after five wrong attempts', async () => {
  const { code, text } = await sent('900');
  for (let wrong = 1; wrong <= 4; wrong++) code.isRight('900', '1');
  expect(code.isRight('900', text)).toBe(true);
  code.isRight('900', '1');
  expect(code.isRight('900', text)).toBe(false);
  expect(code.sentTo()).toBeUndefined();
});

it('test accounts can log in with their fixed code, even if it is configured as a string', async () => {
  const code = new OneTimeCode();
  await code.send('900', async () => true, '4711');
  expect(code.isRight('900', '4711')).toBe(true);
});
