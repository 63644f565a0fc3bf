import { expect, it } from 'vitest';
import { noCurrency, parseCompanyCurrency, parseCurrencies } from './currency';

const rupee = { currency: 'Indian Rupee', currencycode: 'INR' };

it.each([
  [[rupee], [rupee]],
  [[{ code: 'INR', name: 'Indian Rupee' }], [rupee]],
  [[{ id: 7, currencyCode: 'INR', symbol: '₹', currencyName: 'Indian Rupee' }], [rupee]],
  [[{ countryCode: 'IN', currencyCode: 'INR', currencyName: 'Indian Rupee' }], [rupee]],
  [[{ countryCode: 'IN', code: 'INR', name: 'Indian Rupee' }], [rupee]],
  [[{ countryCode: 'IN', countryName: 'India', code: 'INR', currency: 'Indian Rupee' }], [rupee]],
  [[{ countryCode: 'IN', currency: 'INR' }], [{ currency: 'INR', currencycode: 'INR' }]],
  [[{ CODE: 'INR', currency: 'Indian Rupee', rate: 1 }], [rupee]],
  [[{ id: 7, code: 'INR' }], [{ currency: 'INR', currencycode: 'INR' }]],
  [['INR', null, {}], [{ currency: 'INR', currencycode: 'INR' }]],
  [[356], [{ currency: '356', currencycode: '356' }]],
  [[{ name: 'Rupee', code: null }], [{ currency: 'Rupee', currencycode: 'Rupee' }]],
  [[{ error: 'Out of order' }], undefined],
  ['Out of order', undefined],
])('reads %j as the currencies %j', (response, currencies) => {
  expect(parseCurrencies(response)).toEqual(currencies);
});

it.each([
  [{ ...rupee, message: null }, rupee],
  [{ currency: 'Rupee' }, { currency: 'Rupee', currencycode: 'Rupee' }],
  [{ currencycode: 'INR' }, { currency: 'INR', currencycode: 'INR' }],
  [{ message: 'Invalid Data' }, noCurrency],
  [{ currency: null, currencycode: null }, noCurrency],
  [{ message: 'Try later' }, undefined],
  [{}, undefined],
  ['Try later', undefined],
])('reads %j as the company currency %j', (response, currency) => {
  expect(parseCompanyCurrency(response)).toEqual(currency);
});
