import { expect, it } from 'vitest';
import { readCurrencies } from './currency';

const rupee = { currency: 'Indian Rupee', currencycode: 'INR' };

it.each([
  [[rupee], [rupee]],
  [[{ code: 'INR', name: 'Indian Rupee' }], [rupee]],
  [['INR', null, {}], [{ currency: 'INR', currencycode: 'INR' }]],
  [[{ name: 'Rupee', code: null }], [{ currency: 'Rupee', currencycode: 'Rupee' }]],
  [[{ error: 'Out of order' }], undefined],
  ['Out of order', undefined],
])('reads %j as the currencies %j', (answer, currencies) => {
  expect(readCurrencies(answer)).toEqual(currencies);
});
