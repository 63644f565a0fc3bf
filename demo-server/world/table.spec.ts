import { expect, it } from 'vitest';
import { createTable } from './table.ts';

it('finds records by their current keys after updates and removals', () => {
  const boxes = createTable({ id: (box: { id: string; owner?: string }) => box.id, owner: ({ owner }) => owner });
  const a = boxes.add({ id: 'a', owner: 'x' });
  const b = boxes.add({ id: 'b', owner: 'x' });
  boxes.add({ id: 'c' });
  expect(boxes.filterBy('owner', undefined)).toEqual([]);

  boxes.update(a, { owner: 'y' });
  boxes.update(a, { owner: 'x' });
  expect(boxes.filterBy('owner', 'x')).toEqual([b, a]);
  expect(boxes.filterBy('owner', 'y')).toEqual([]);

  boxes.update(b, { id: 'd' });
  boxes.remove(a);
  boxes.remove(a);
  expect(boxes.map(({ id }) => id)).toEqual(['d', 'c']);
  expect(['a', 'b', 'd'].map(id => boxes.findBy('id', id))).toEqual([undefined, undefined, b]);
});

it('never returns a number that a record has or had', () => {
  const boxes = createTable({ id: (box: { id: string }) => box.id });
  const addBox = () => boxes.add({ id: boxes.nextUnused('id', number => `B${number}`) });
  const [first, second] = [addBox(), addBox()];
  boxes.remove(first);
  boxes.remove(second);
  boxes.add({ id: 'B4' });
  expect([addBox().id, addBox().id]).toEqual(['B3', 'B5']);
});
