import { expect, it } from 'vitest';
import { anyText } from './answers';

it.each([
  ['deleted', true],
  ['Notification saved', true],
  ['Limit exceeded', false],
  ['Not allowed', false],
  ['User cannot be deleted', false],
  ['Internal Server Error', false],
  ['failed', false],
  ['Invalid zone id', false],
  ['Rejected by supervisor', false],
  [{ message: 'success' }, false],
])('of a server without a word for yes, %o is one: %o', (answer, isYes) => {
  expect(anyText().when(answer)).toBe(isYes);
});
