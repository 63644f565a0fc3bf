/*
 * Checks that chart data reaches tooltips as plain text, and how a value's share of its series is
 * worked out.
 */
import { expect, it } from 'vitest';
import { Chart, toPoint, emphasizeValues } from './chart';
import { createTooltipElement } from './chart-options';

const chart: Chart = {
  kind: 'ring',
  categories: ['<img src=x>', 'Stop'],
  series: [{ name: 'Hours', values: [1, 3] }],
  unit: ' h',
};

it('a tooltip shows HTML in the data as text, and emphasizes the values', () => {
  const tooltip = createTooltipElement(
    ({ category, value }) => emphasizeValues`${category}\nfor ${value}`,
    [toPoint(chart, 0, 0)],
  );
  expect(tooltip.textContent).toBe('<img src=x>\nfor 1 h');
  // The template starts with an empty label, which puts the category at index 1, and odd indexes
  // become `strong`.
  expect([...tooltip.querySelectorAll('strong')].map(part => part.textContent)).toEqual(['<img src=x>', '1 h']);
  expect(tooltip.querySelector('img')).toBeNull();
});

it('the percentage of a value is calculated, and zero if all values are zero', () => {
  // 100 * 3 / (1 + 3) = 75.
  expect(toPoint(chart, 0, 1).percentage).toBe(75);
  // `null` adds 0 to the total, and a total of 0 is returned before the division, which would give
  // `NaN`.
  const chartOfZeros = { ...chart, series: [{ name: 'Hours', values: [0, null] }] };
  expect(toPoint(chartOfZeros, 0, 1)).toMatchObject({ percentage: 0, value: '–' });
});
