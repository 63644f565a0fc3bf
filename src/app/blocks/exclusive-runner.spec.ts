import { expect, it } from 'vitest';
import { createExclusiveRunner } from './exclusive-runner';

it('an action can be started again only after it has finished or failed', async () => {
  const startedActions: string[] = [];
  const runExclusively = createExclusiveRunner();
  let failLastAction = () => {};
  const start = (name: string) =>
    runExclusively(name, () => {
      startedActions.push(name);
      return new Promise((_, reject) => (failLastAction = () => reject(new Error('Refused'))));
    });

  void start('print');
  const firstSave = start('save');
  await start('save');
  expect(startedActions).toEqual(['print', 'save']);

  failLastAction();
  await expect(firstSave).rejects.toThrow('Refused');
  void start('save');
  expect(startedActions).toEqual(['print', 'save', 'save']);
});
