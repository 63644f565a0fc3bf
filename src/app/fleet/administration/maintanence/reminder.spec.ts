import { expect, it } from 'vitest';
import { isRenewal, joinEmails } from './reminder';

it.each([
  ['a@x.example', 'b@x.example', 'a@x.example,b@x.example'],
  ['a@x.example', '', 'a@x.example'],
  ['', 'b@x.example', '--,b@x.example'],
  ['', '', ','],
])('joins the addresses "%s" and "%s"', (first, second, joined) => expect(joinEmails(first, second)).toBe(joined));

it('takes a national permit for a service, unlike other permits', () => {
  expect(['Permit', 'FC', 'National Permit', 'Odometer', 'Something new'].map(isRenewal)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
});
