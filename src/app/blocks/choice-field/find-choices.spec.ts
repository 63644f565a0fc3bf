import { expect, it } from 'vitest';
import { createChoiceSearch } from './find-choices';

const plateSearch = createChoiceSearch(['TN 01 A 1', 'KA 01 TN 2', 'tn 01 a 1', 'KA 05 B 7'], String);

it.each([
  ['tn', ['TN 01 A 1', 'tn 01 a 1', 'KA 01 TN 2']],
  ['01 t', ['KA 01 TN 2']],
  ['', ['TN 01 A 1', 'KA 01 TN 2', 'tn 01 a 1', 'KA 05 B 7']],
  ['x', []],
])('a choice field suggests the matches of "%s", first those that start with it', (text, matches) => {
  expect(plateSearch.findMatches(text).shown).toEqual(matches);
});

it.each([
  ['tn 01 a 1', 'tn 01 a 1'],
  ['ka05b7', 'KA 05 B 7'],
  ['KA 05', undefined],
])('a choice field takes the typed text "%s" for the choice %s', (text, choice) =>
  expect(plateSearch.findExact(text)).toBe(choice),
);

it('a choice field suggests the first 100 of many matches, and counts the others', () => {
  const imeis = Array.from({ length: 50_000 }, (_, i) => `86${i}`);
  expect(createChoiceSearch(imeis, String).findMatches('86')).toEqual({
    shown: imeis.slice(0, 100),
    hiddenCount: 49_900,
  });
});
