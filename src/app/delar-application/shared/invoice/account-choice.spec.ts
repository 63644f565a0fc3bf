import { signal } from '@angular/core';
import { expect, it } from 'vitest';
import { ServerResource } from '@app/services/server-resource';
import { createAccountChoice, toAccountReference, createProductChoice } from './account-choice';
import { DealerProduct, InvoiceLine } from './invoice-kinds';

const products = [
  { itemid: '1', itemname: 'Renewal' },
  { itemid: '2', itemname: 'Top-up' },
  { itemid: '3', itemname: 'Top-up' },
];
const answer = { value: signal(products) } as unknown as ServerResource<typeof products>;

it.each([
  ['its id, whatever it is called now', { id: '2', name: 'Renewal' }, '2', 'Top-up (2)'],
  ['its name where its id has gone', { id: '9', name: 'Renewal' }, '1', 'Renewal'],
  ['its name where it has no id', toAccountReference('', 'Renewal'), '1', 'Renewal'],
  ['no name that several share', { id: '9', name: 'Top-up' }, undefined, 'Top-up'],
  ['nothing that is unknown', { id: '9', name: 'Certificate' }, undefined, 'Certificate'],
])('finds a held product by %s', (_, held, found, text) => {
  const choice = createAccountChoice(answer, ['itemid', 'itemname'], () => held);
  expect(choice.find(held.id)?.itemid).toBe(found);
  expect(choice.textOf(held.id)).toBe(text);
  expect(choice.present()).toBe(found ?? '');
});

it.each([
  ['at its price', { validityperiod: '1 Year', rate: '500' }, 500.5],
  ['nowhere once its price has changed', { validityperiod: '1 Year', rate: '450' }, undefined],
])('finds a billed line among the prices of one item %s', (_, billed, rate) => {
  const year = { itemid: '7', itemname: 'Renewal', validityperiod: '1 Year', rate: 500.5 };
  const prices = [{ ...year, validityperiod: '2 Year', rate: 900 }, year, year] as DealerProduct[];
  const line = { productid: '7', productname: 'Renewal', ...billed } as InvoiceLine;
  const choice = createProductChoice(
    { value: signal(prices) } as unknown as ServerResource<DealerProduct[]>,
    () => line,
  );
  expect(choice.ids.value().map(choice.textOf)).toEqual(['Renewal (7, 2 Year, 900)', 'Renewal (7, 1 Year, 500)']);
  expect(choice.find(choice.present())?.rate).toBe(rate);
});
