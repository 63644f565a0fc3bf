import { expect, it } from 'vitest';
import { createTable } from './table.ts';

it('finds records after they were moved, replaced and removed', () => {
  const boxes = createTable({ id: (box: { id: string; owner?: string }) => box.id, owner: ({ owner }) => owner });
  const [a, b] = [boxes.add({ id: 'a', owner: 'x' }), boxes.add({ id: 'b', owner: 'x' })];
  boxes.add({ id: 'c' });
  expect(boxes.of('owner', undefined)).toEqual([]);

  boxes.change(a, { owner: 'y' });
  boxes.change(a, { owner: 'x' });
  expect(boxes.of('owner', 'x')).toEqual([b, a]);
  expect(boxes.of('owner', 'y')).toEqual([]);

  boxes.change(b, { id: 'd' });
  boxes.remove(a);
  boxes.remove(a);
  expect(boxes.map(({ id }) => id)).toEqual(['d', 'c']);
  expect([boxes.first('id', 'a'), boxes.first('id', 'b'), boxes.first('id', 'd')]).toEqual([undefined, undefined, b]);
});

it('gives no number twice, whatever was typed or removed', () => {
  const boxes = createTable({ id: (box: { id: string }) => box.id });
  const add = () => boxes.add({ id: boxes.next('id', number => `B${number}`) });
  const [first, second] = [add(), add()];
  boxes.remove(first);
  boxes.remove(second);
  boxes.add({ id: 'B4' });
  expect([add().id, add().id]).toEqual(['B3', 'B5']);
});
