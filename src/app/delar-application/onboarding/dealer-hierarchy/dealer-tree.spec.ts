import { expect, it } from 'vitest';
import { asTree } from './dealer-tree';

const dealer = (dealerId: string, parentId: string) => ({
  dealerId,
  parentId,
  dealerName: dealerId,
  companies: 0,
  devices: 0,
  stocks: 0,
});

it('places every dealer beneath the one above, in whatever order they come', () => {
  const rows = asTree([
    dealer('pier', 'quay'),
    dealer('north', 'maker'),
    dealer('east', 'north'),
    dealer('quay', 'north'),
  ]);
  expect(
    rows.map(({ dealer, above, isParent }) => [...above, dealer.dealerId].join(' ') + (isParent ? ' +' : '')),
  ).toEqual(['north +', 'north east', 'north quay +', 'north quay pier']);
});
