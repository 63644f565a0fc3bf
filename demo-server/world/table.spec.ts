/*
 * Checks that a table's indexes follow its records through updates and removals, and that
 * generated values skip those typed or removed.
 */
import { expect, it } from 'vitest';
import { createTable } from './table.ts';

it('finds records after they were moved, replaced and removed', () => {
  const boxes = createTable({ id: (box: { id: string; owner?: string }) => box.id, owner: ({ owner }) => owner });
  const [a, b] = [boxes.add({ id: 'a', owner: 'x' }), boxes.add({ id: 'b', owner: 'x' })];
  boxes.add({ id: 'c' });
  expect(boxes.filterBy('owner', undefined)).toEqual([]);

  boxes.update(a, { owner: 'y' });
  boxes.update(a, { owner: 'x' });
  // Moving `a` to `y` and back adds it to `x` again, so it now follows `b`.
  expect(boxes.filterBy('owner', 'x')).toEqual([b, a]);
  expect(boxes.filterBy('owner', 'y')).toEqual([]);

  boxes.update(b, { id: 'd' });
  boxes.remove(a);
  boxes.remove(a);
  expect(boxes.map(({ id }) => id)).toEqual(['d', 'c']);
  expect([boxes.findBy('id', 'a'), boxes.findBy('id', 'b'), boxes.findBy('id', 'd')]).toEqual([undefined, undefined, b]);
});

it('gives no number twice, whatever was typed or removed', () => {
  const boxes = createTable({ id: (box: { id: string }) => box.id });
  const add = () => boxes.add({ id: boxes.nextUnused('id', number => `B${number}`) });
  const [first, second] = [add(), add()];
  boxes.remove(first);
  boxes.remove(second);
  boxes.add({ id: 'B4' });
  // With one record left, the search starts at 2, but B2 is still indexed. The next one starts at
  // 3 and passes B3 and B4.
  expect([add().id, add().id]).toEqual(['B3', 'B5']);
});
