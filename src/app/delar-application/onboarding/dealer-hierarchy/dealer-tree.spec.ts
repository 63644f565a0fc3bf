import { expect, it } from 'vitest';
import { buildDealerTree } from './dealer-tree';

const dealer = (dealerId: string, parentId: string) => ({
  dealerId,
  parentId,
  dealerName: dealerId,
  companies: 0,
  devices: 0,
  stocks: 0,
});

it.each([
  [
    'every dealer beneath the one above, in whatever order they come',
    [dealer('pier', 'quay'), dealer('north', 'maker'), dealer('east', 'north'), dealer('quay', 'north')],
    ['north +', 'north east', 'north quay +', 'north quay pier'],
  ],
  [
    'at the top who is his own parent',
    [dealer('north', 'maker'), dealer('maker', 'maker'), dealer('quay', 'north')],
    ['maker +', 'maker north +', 'maker north quay'],
  ],
  ['those who stand above each other', [dealer('north', 'quay'), dealer('quay', 'north')], ['north +', 'north quay']],
])('places %s', (_, dealers, rows) => {
  expect(
    buildDealerTree(dealers).map(
      ({ dealer, above, isParent }) => [...above, dealer.dealerId].join(' ') + (isParent ? ' +' : ''),
    ),
  ).toEqual(rows);
});
