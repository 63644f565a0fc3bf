import { expect, it } from 'vitest';
import { Chart, toPoint, emphasizeValues } from './chart';
import { tipElement } from './chart-options';

const chart: Chart = {
  kind: 'ring',
  categories: ['<img src=x>', 'Stop'],
  series: [{ name: 'Hours', values: [1, 3] }],
  unit: ' h',
};

it('shows names from the data as text, and the values strong', () => {
  const tip = tipElement(({ category, value }) => emphasizeValues`${category}\nfor ${value}`, [toPoint(chart, 0, 0)]);
  expect(tip.textContent).toBe('<img src=x>\nfor 1 h');
  expect([...tip.querySelectorAll('strong')].map(part => part.textContent)).toEqual(['<img src=x>', '1 h']);
  expect(tip.querySelector('img')).toBeNull();
});

it('knows the share of a value, also where all are nought', () => {
  expect(toPoint(chart, 0, 1).share).toBe(75);
  const gap = { ...chart, series: [{ name: 'Hours', values: [0, null] }] };
  expect(toPoint(gap, 0, 1)).toMatchObject({ share: 0, value: '–' });
});
