import { expect, it } from 'vitest';
import { refusalOf } from './device-reply';

it.each([
  ['AIS1401A', 'ack;RELAY OK;1', undefined],
  ['AIS1401A', 'busy', /^Invalid/],
  ['AIS1401A', 'noresponse', /^Empty/],
  ['AIS1401A', '', /^Empty/],
  ['TK003', '', undefined],
  // The command service has refused.
  ['TK003', '{"message":"Not allowed"}', /^Invalid/],
  // A request that failed is no reply of any device.
  ['TK003', null, /^Empty/],
])('the reply of a %s, %o', (model, reply, refusal) => {
  const said = refusalOf(reply, model, ['DONE', 'RELAY OK']);
  if (refusal) expect(said).toMatch(refusal);
  else expect(said).toBeUndefined();
});
