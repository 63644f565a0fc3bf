import { expect, it } from 'vitest';
import { openPaths } from '@app/services/server/open-paths';
import { post } from '@app/services/server/request';
import { readReply } from '@app/services/server/server';
import { acceptedText, anyAnswer } from './answers';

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
  ["The device can't be added", false],
  [{}, true],
  [{ message: 'success', error: null }, true],
  [{ message: '', error: 'Locked' }, false],
  [{ message: 'Limit exceeded' }, false],
  [{ result: 'failed' }, false],
  [{ plateNo: 'NOT 1' }, true],
])('of a server without a word for yes, %o is one: %o', (answer, isYes) => {
  expect(anyAnswer().when(answer)).toBe(isYes);
});

const said = 'Comment Added Successfully';

it.each([
  ['Added', said],
  ['Comment saved.', said],
  ['Gate details saved', said],
  ['Stored Sucessfully', said],
  ['{"message":"OK","error":null}', said],
  ['{"message":"OK","error":"Locked"}', false],
  ['{"message":"OK","error":"false"}', said],
  ['0 records updated successfully', false],
  ['Nothing saved', false],
  ['Already added successfully', false],
  ["Saved successfully, but the SIM wasn't changed", false],
  ['Only active devices can be renewed', false],
  ['Comment required', false],
  ['{"status":"success"}', said],
  ['{"status":"failed"}', false],
  ['true', said],
  ['{"id":17,"status":"Active"}', undefined],
  ['1', undefined],
  ['', undefined],
])('where nobody knows the word for yes, %s makes people read %s', async (answer, shown) => {
  const reply = readReply({ status: 200, text: answer });
  const judge = (path: string, accepted: string | Record<string, string>) =>
    reply.answered && acceptedText(post(path, {}, { by: 'a' }), reply, accepted);
  expect(await judge(openPaths.renewalComments, said)).toBe(shown);
  const own = await judge(openPaths.classUpdate, { added: 'Class added', updated: 'Class updated' });
  expect(own && answer.includes(own) && said).toBe(shown);
  for (const path of [openPaths.certificateUpdate, '/esim/savePlan']) expect(await judge(path, said)).toBeFalsy();
});
