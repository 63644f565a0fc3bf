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
    'lists each dealer after the dealer above, in any order of the records',
    [dealer('pier', 'quay'), dealer('north', 'maker'), dealer('east', 'north'), dealer('quay', 'north')],
    ['north +', 'north east', 'north quay +', 'north quay pier'],
  ],
  [
    'starts with a dealer that is its own parent',
    [dealer('north', 'maker'), dealer('maker', 'maker'), dealer('quay', 'north')],
    ['maker +', 'maker north +', 'maker north quay'],
  ],
  [
    'contains dealers that are above each other',
    [dealer('north', 'quay'), dealer('quay', 'north')],
    ['north +', 'north quay'],
  ],
])('the dealer tree %s', (_, dealers, expectedRows) => {
  const rows = buildDealerTree(dealers).map(({ dealer, ancestorIds, isParent }) => {
    const path = [...ancestorIds, dealer.dealerId].join(' ');
    return isParent ? `${path} +` : path;
  });
  expect(rows).toEqual(expectedRows);
});
