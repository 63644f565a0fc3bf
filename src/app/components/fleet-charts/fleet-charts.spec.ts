import { expect, it } from 'vitest';
import { fleetCharts, hasFigures, rangeOf } from './fleet-charts';

const draw = (title: string, answer: object, period = 'Yesterday') =>
  fleetCharts.find(chart => chart.title === title)!.draw(answer as never, period);

it.each([
  ['Current', '2026-03-31', '2026-03-31'],
  ['Yesterday', '2026-03-30', '2026-03-30'],
  ['Last 7 Days', '2026-03-25', '2026-03-31'],
  ['1 Month', '2026-02-28', '2026-03-31'],
])('%s is from %s to %s, by the UTC date', (period, fromDate, toDate) => {
  expect(rangeOf(period, new Date('2026-03-31T23:30:00Z'))).toEqual({ fromDate, toDate });
});

it('ranks vehicles by their figures, of two equal ones the later first', () => {
  const chart = draw('Top 5 Overspeed Vehicles', { A: '3', D: '7.6', B: '12:40', E: '7.6' });
  expect(chart.categories).toEqual(['B', 'E', 'D', 'A']);
  expect(chart.series[0].values).toEqual([12, 7, 7, 3]);
});

it.each([
  ['Yesterday', '5:30', 5, ' hours'],
  ['Last 7 Days', '2.5', 2.5, ' days'],
])('counts unused assets for %s in the unit that fits', (period, text, value, unit) => {
  expect(draw('Top 5 Unused Assets', { A: text }, period)).toMatchObject({ series: [{ values: [value] }], unit });
});

it('colours a status however its server writes it', () => {
  const colours = (...statuses: string[]) =>
    draw('Distribution Summary', Object.fromEntries(statuses.map(status => [status, 1]))).colours;
  expect(colours('RUNNING', 'idle', 'NO_TRANSMISSION')).toEqual(colours('Running', 'Idle', 'No Transmission'));
  expect(colours('Running')).not.toEqual(colours('Unheard of'));
});

it('tells the share of each status, whose hours the server sends', () => {
  const { series, unit } = draw('Distribution Summary', { Stop: '725.3', Running: 241.8, Idle: 0 });
  expect([series[0].values, unit]).toEqual([[75, 25, 0], '%']);
});

it('places odometer classes by their names, also missing and unusual ones', () => {
  const chart = draw('Odometer Summary', {
    '320-360': { count: 1, vehicle: ['V3'] },
    '40-80 km': { count: '2', vehicle: 'V1,V2' },
  });
  expect(chart.categories).toHaveLength(9);
  expect(chart.series[0].values).toEqual([0, 2, 0, 0, 0, 0, 0, 0, 1]);
  expect([chart.vehicles![0], chart.vehicles![1], chart.vehicles![8]]).toEqual([[], ['V1', 'V2'], ['V3']]);
});

it.each([
  [{}, true],
  [{ KA01: '5:30', KA02: null }, true],
  [{ '0-40': { count: '2', vehicle: 'V1,V2' } }, true],
  [{ message: 'Not allowed' }, false],
])('the record %o answers a chart: %s', (answer, isAnswer) => {
  expect(hasFigures(answer)).toBe(isAnswer);
});
