import { expect, it } from 'vitest';
import { anyAnswer } from './answers';

it.each([
  ['deleted', true],
  ['Notification saved', true],
  ['Speed limit saved', true],
  ['Limit exceeded', false],
  ['You have reached the limit', false],
  ['Not allowed', false],
  ['User cannot be deleted', false],
  ['Internal Server Error', false],
  ['failed', false],
  ['Invalid zone id', false],
  ['Rejected by supervisor', false],
  [{}, true],
  [{ message: 'success', error: null }, true],
  [{ message: '', error: 'Locked' }, false],
  [{ message: 'Limit exceeded' }, false],
  [{ result: 'failed' }, false],
  [{ plateNo: 'NOT 1' }, true],
])('of a server without a word for yes, %o is one: %o', (answer, isYes) => {
  expect(anyAnswer().when(answer)).toBe(isYes);
});
