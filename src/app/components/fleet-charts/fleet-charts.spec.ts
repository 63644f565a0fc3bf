import { expect, it } from 'vitest';
import { fleetCharts, hasFigures, getDateRange } from './fleet-charts';

const buildChart = (title: string, figures: object, period = 'Yesterday') =>
  fleetCharts.find(chart => chart.title === title)!.buildChart(figures as never, period);

it.each([
  ['Current', '2026-03-31', '2026-03-31'],
  ['Yesterday', '2026-03-30', '2026-03-30'],
  ['Last 7 Days', '2026-03-25', '2026-03-31'],
  ['1 Month', '2026-02-28', '2026-03-31'],
])('fleet charts: the period "%s" is from %s to %s, by the UTC date', (period, fromDate, toDate) => {
  expect(getDateRange(period, new Date('2026-03-31T23:30:00Z'))).toEqual({ fromDate, toDate });
});

it('the top 5 charts start with the highest figure; of two equal ones, the later comes first', () => {
  const chart = buildChart('Top 5 Overspeed Vehicles', { A: '3', D: '7.6', B: '12:40', E: '7.6' });
  expect(chart.categories).toEqual(['B', 'E', 'D', 'A']);
  expect(chart.series[0].values).toEqual([12, 7, 7, 3]);
});

it.each([
  ['Yesterday', '5:30', 5, ' hours'],
  ['Last 7 Days', '2.5', 2.5, ' days'],
])('the chart of unused assets for "%s" shows %s as %s%s', (period, text, value, unit) => {
  expect(buildChart('Top 5 Unused Assets', { A: text }, period)).toMatchObject({ series: [{ values: [value] }], unit });
});

it('the distribution chart finds the colour of a status in any spelling', () => {
  const colours = (...statuses: string[]) =>
    buildChart('Distribution Summary', Object.fromEntries(statuses.map(status => [status, 1]))).colours;
  expect(colours('RUNNING', 'idle', 'NO_TRANSMISSION')).toEqual(colours('Running', 'Idle', 'No Transmission'));
  expect(colours('Running')).not.toEqual(colours('Unheard of'));
});

it('the distribution chart turns hours into per cent', () => {
  const { series, unit } = buildChart('Distribution Summary', { Stop: '725.3', Running: 241.8, Idle: 0 });
  expect([series[0].values, unit]).toEqual([[75, 25, 0], '%']);
});

it('the odometer chart sorts its ranges, adds missing ones and keeps unknown ones', () => {
  const chart = buildChart('Odometer Summary', {
    '320-360': { count: 1, vehicle: ['V3'] },
    '40-80 km': { count: '2', vehicle: 'V1,V2' },
  });
  expect(chart.categories).toHaveLength(9);
  expect(chart.series[0].values).toEqual([0, 2, 0, 0, 0, 0, 0, 0, 1]);
  const vins = chart.vinsByCategory!;
  expect([vins[0], vins[1], vins[8]]).toEqual([[], ['V1', 'V2'], ['V3']]);
});

it.each([
  [{}, true],
  [{ KA01: '5:30', KA02: null }, true],
  [{ '0-40': { count: '2', vehicle: 'V1,V2' } }, true],
  [{ message: 'Not allowed' }, false],
])('fleet charts: the response %o has figures: %s', (response, expected) => {
  expect(hasFigures(response)).toBe(expected);
});
