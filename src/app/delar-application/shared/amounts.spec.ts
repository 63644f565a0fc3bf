import { expect, it } from 'vitest';
import { parseBalance } from './amounts';

it.each([
  [0, '0'],
  ['1200.50', '1200.50'],
  [{ purpose: 'cards 2', totalamount: 9000, balanceamount: 1200 }, '1200'],
  [{ amount: '1200' }, '1200'],
  [{ status: 500, error: 'Out of order' }, undefined],
  ['No Data', undefined],
  ['Error 500', undefined],
  [null, '0'],
  ['', '0'],
  [{ purpose: 'cards 2', balanceamount: null }, '0'],
])('reads from the response %j the balance %s', (response, balance) => {
  expect(parseBalance(response)).toBe(balance);
});
