import { expect, it } from 'vitest';
import { findReplyError } from './device-reply';

it.each([
  ['AIS1401A', 'ack;RELAY OK;1', undefined],
  ['AIS1401A', 'busy', /^Invalid/],
  ['AIS1401A', 'noresponse', /^Empty/],
  ['AIS1401A', '', /^Empty/],
  ['TK003', '', undefined],
  // The command service reports its own errors as JSON.
  ['TK003', '{"message":"Not allowed"}', /^Invalid/],
  // `null` means that we didn't get a usable response.
  ['TK003', null, /^Empty/],
])('immobilizing: a device of model %s replies %o', (model, reply, expectedError) => {
  const error = findReplyError(reply, model, ['DONE', 'RELAY OK']);
  if (expectedError) expect(error).toMatch(expectedError);
  else expect(error).toBeUndefined();
});
