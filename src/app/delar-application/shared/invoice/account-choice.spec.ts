import { signal } from '@angular/core';
import { expect, it } from 'vitest';
import { Latest } from '@app/services/latest';
import { accountChoice } from './account-choice';

const products = [
  { itemid: '1', itemname: 'Renewal' },
  { itemid: '2', itemname: 'Top-up' },
  { itemid: '3', itemname: 'Top-up' },
];
const answer = { value: signal(products) } as unknown as Latest<typeof products>;

it.each([
  ['its id, whatever it is called now', { id: '2', name: 'Renewal' }, '2', 'Top-up (2)'],
  ['its name where its id has gone', { id: '9', name: 'Renewal' }, '1', 'Renewal'],
  ['no name that several share', { id: '9', name: 'Top-up' }, undefined, 'Top-up'],
  ['nothing that is unknown', { id: '9', name: 'Certificate' }, undefined, 'Certificate'],
])('finds a held product by %s', (_, held, found, text) => {
  const choice = accountChoice(answer, ['itemid', 'itemname'], () => held);
  expect(choice.find(held.id)?.itemid).toBe(found);
  expect(choice.textOf(held.id)).toBe(text);
  expect(choice.present()).toBe(found ?? '');
});
