import { expect, it } from 'vitest';
import { exclusiveRunner } from './exclusive-runner';

it('begins nothing anew before it is done or has failed', async () => {
  const begun: string[] = [];
  const once = exclusiveRunner();
  let fail = () => {};
  const ask = (what: string) =>
    once(what, () => {
      begun.push(what);
      return new Promise((_, reject) => (fail = () => reject(new Error('Refused'))));
    });

  void ask('print');
  const first = ask('save');
  await ask('save');
  expect(begun).toEqual(['print', 'save']);

  fail();
  await expect(first).rejects.toThrow('Refused');
  void ask('save');
  expect(begun).toEqual(['print', 'save', 'save']);
});
