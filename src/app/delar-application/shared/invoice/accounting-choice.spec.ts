import { signal } from '@angular/core';
import { expect, it } from 'vitest';
import { ServerResource } from '@app/services/server-resource';
import { createAccountingChoice, getIdOrName, createProductChoice } from './accounting-choice';
import { DealerProduct, InvoiceLine } from './invoice-kinds';

const products = [
  { itemid: '1', itemname: 'Renewal' },
  { itemid: '2', itemname: 'Top-up' },
  { itemid: '3', itemname: 'Top-up' },
];
const productResource = { value: signal(products) } as unknown as ServerResource<typeof products>;

it.each([
  ['by its id, even if its name has changed', { id: '2', name: 'Renewal' }, '2', 'Top-up (2)'],
  ['by its name if no product has the id any more', { id: '9', name: 'Renewal' }, '1', 'Renewal'],
  ['by its name if the mapping has no id', { id: getIdOrName('', 'Renewal'), name: 'Renewal' }, '1', 'Renewal'],
  ['not by a name that several products have', { id: '9', name: 'Top-up' }, undefined, 'Top-up'],
  ['not if neither its id nor its name exists', { id: '9', name: 'Certificate' }, undefined, 'Certificate'],
])('finds the current product %s', (_, current, foundId, text) => {
  const choice = createAccountingChoice(productResource, ['itemid', 'itemname'], () => current);
  expect(choice.findRecord(current.id)?.itemid).toBe(foundId);
  expect(choice.textOf(current.id)).toBe(text);
  expect(choice.currentId()).toBe(foundId ?? '');
});

it.each([
  ['finds the product of an invoice line by its price', { validityperiod: '1 Year', rate: '500' }, 500.5],
  ['finds no product if the price has changed', { validityperiod: '1 Year', rate: '450' }, undefined],
])('%s', (_, linePrice, rate) => {
  const year = { itemid: '7', itemname: 'Renewal', validityperiod: '1 Year', rate: 500.5 };
  const prices = [{ ...year, validityperiod: '2 Year', rate: 900 }, year, year] as DealerProduct[];
  const line = { productid: '7', productname: 'Renewal', ...linePrice } as InvoiceLine;
  const choice = createProductChoice(
    { value: signal(prices) } as unknown as ServerResource<DealerProduct[]>,
    () => line,
  );
  expect(choice.ids.value().map(choice.textOf)).toEqual(['Renewal (7, 2 Year, 900)', 'Renewal (7, 1 Year, 500)']);
  expect(choice.findRecord(choice.currentId())?.rate).toBe(rate);
});
