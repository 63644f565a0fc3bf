import { expect, it } from 'vitest';
import { includesEmail, isRenewalType, joinEmails, splitEmails } from './reminder';

it.each([
  ['a@x.example', 'b@x.example', 'a@x.example,b@x.example'],
  ['a@x.example', '', 'a@x.example'],
  ['', 'b@x.example', '--,b@x.example'],
  ['', '', ','],
])('the addresses "%s" and "%s" are joined to "%s" and split again', (email1, email2, joinedEmails) => {
  expect(joinEmails(email1, email2)).toBe(joinedEmails);
  expect(splitEmails(joinedEmails)).toEqual({ email1, email2 });
});

it('a national permit is a service, unlike other permits', () => {
  expect(['Permit', 'FC', 'National Permit', 'Odometer', 'Something new'].map(isRenewalType)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
});

it.each([
  [[], true],
  [['Push', 'Mail'], true],
  [['SMS', 'Push'], false],
])('with the channels %j, reminders can be sent by e-mail: %s', (channels, isAllowed) => {
  expect(includesEmail(channels)).toBe(isAllowed);
});
