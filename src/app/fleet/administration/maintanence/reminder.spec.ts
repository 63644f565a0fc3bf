import { expect, it } from 'vitest';
import { haveEmail, isRenewal, joinEmails, splitEmails } from './reminder';

it.each([
  ['a@x.example', 'b@x.example', 'a@x.example,b@x.example'],
  ['a@x.example', '', 'a@x.example'],
  ['', 'b@x.example', '--,b@x.example'],
  ['', '', ','],
])('joins the addresses "%s" and "%s", and finds them again', (email1, email2, joined) => {
  expect(joinEmails(email1, email2)).toBe(joined);
  expect(splitEmails(joined)).toEqual({ email1, email2 });
});

it('takes a national permit for a service, unlike other permits', () => {
  expect(['Permit', 'FC', 'National Permit', 'Odometer', 'Something new'].map(isRenewal)).toEqual([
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
])('tells of the channels %j whether reminders can come by e-mail', (channels, isOffered) => {
  expect(haveEmail(channels)).toBe(isOffered);
});
