import { expect, it } from 'vitest';
import { isSuccess, looksLikeError, getSuccessText } from './response-meaning';
import { readReply } from './server';

it.each([
  ['deleted', false],
  ['Notification saved', false],
  ['Speed limit saved', false],
  ['Numbers changed successfully. The limit is reached', false],
  ['Limit exceeded', true],
  ['You have reached the limit', true],
  ['Not allowed', true],
  ['User cannot be deleted', true],
  ['Internal Server Error', true],
  ['failed', true],
  ['Invalid zone id', true],
  ['Rejected by supervisor', true],
  ["The device can't be added", true],
  [{}, false],
  [{ message: 'success', error: null }, false],
  [{ message: '', error: 'Locked' }, true],
  [{ message: 'Limit exceeded' }, true],
  [{ status: 'success', message: 'Limit exceeded' }, true],
  [{ result: 'failed' }, true],
  [{ success: false }, true],
  [{ plateNo: 'NOT 1' }, false],
])('whether the response %o reports an error: %o', (response, isError) => {
  expect(looksLikeError(response)).toBe(isError);
});

const defaultText = 'Comments saved';

it.each([
  ['Added', defaultText],
  ['Comment saved.', defaultText],
  ['Gate details saved', defaultText],
  ['Stored Sucessfully', defaultText],
  ['{"message":"OK","error":null}', defaultText],
  ['{"message":"OK","error":"false"}', defaultText],
  ['{"status":"success"}', defaultText],
  ['{"success":true}', defaultText],
  ['true', defaultText],
  ['10 records updated successfully', '10 records updated successfully'],
  ['Only 1 of 2 IMEIs updated successfully', 'Only 1 of 2 IMEIs updated successfully'],
  ['2 records updated successfully, 0 failed', '2 records updated successfully, 0 failed'],
  ['No. of devices updated successfully: 2', 'No. of devices updated successfully: 2'],
  ['0 records updated successfully, 2 failed', false],
  ['{"message":"OK","error":"Locked"}', false],
  ['{"status":"failed"}', false],
  ['{"success":false}', false],
  ['0 records updated successfully', false],
  ['Successfully updated 0 records', false],
  ['Nothing saved', false],
  ['Already added successfully', false],
  ["Saved successfully, but the SIM wasn't changed", false],
  ['Only active devices can be renewed', false],
  ['Comment required', false],
  ['{"id":17,"status":"Active"}', undefined],
  ['1', undefined],
  ['', undefined],
])('without a known success text, the response %s is shown as %s', (text, expectedText) => {
  const reply = readReply({ status: 200, text });
  const response = reply.isUsable && reply.value;
  expect(isSuccess(response) && getSuccessText(response, defaultText)).toBe(expectedText);
  expect(isSuccess(response) && getSuccessText(response, '')).toBe(expectedText === defaultText ? '' : expectedText);
});
