import { expect, it } from 'vitest';
import { findChoices } from './find-choices';

const plates = findChoices(['TN 01 A 1', 'KA 01 TN 2', 'tn 01 a 1', 'KA 05 B 7'], String);

it.each([
  ['tn', ['TN 01 A 1', 'tn 01 a 1', 'KA 01 TN 2']],
  ['01 t', ['KA 01 TN 2']],
  ['', ['TN 01 A 1', 'KA 01 TN 2', 'tn 01 a 1', 'KA 05 B 7']],
  ['x', []],
])('finds "%s", those that begin with it first', (text, found) => {
  expect(plates.like(text).shown).toEqual(found);
});

it.each([
  ['tn 01 a 1', 'tn 01 a 1'],
  ['ka05b7', 'KA 05 B 7'],
  ['KA 05', undefined],
])('takes "%s" for %s', (text, choice) => expect(plates.named(text)).toBe(choice));

it('shows some of very many, and tells how many more there are', () => {
  const imeis = Array.from({ length: 50_000 }, (_, at) => `86${at}`);
  expect(findChoices(imeis, String).like('86')).toEqual({ shown: imeis.slice(0, 100), more: 49_900 });
});
