import { expect, it } from 'vitest';
import { toPoint, Tooltip } from '@app/blocks/chart/chart';
import { countAlerts, ExecutiveSummary, buildSummaryChart } from './executive-summary';

const summary = {
  stopDuration: '0:05:30:00',
  runningDuration: '0:02:00:00',
  idleDuration: '0:00:30:00',
  towedDuration: '0:00:00:00',
  alertCount: { OVERSPEED: '45', STOP: 78, POWERCUT: '10' },
} as unknown as ExecutiveSummary;

it('the summary chart shows the percentage of each status as a whole number', () => {
  const chart = buildSummaryChart('Yesterday', summary);
  const tooltips = chart.categories.map((_, i) => (chart.tooltip as Tooltip)(toPoint(chart, 0, i)).join(''));
  expect(tooltips).toEqual(['Stop : 69%', 'Running : 25%', 'Idle : 6%', 'Towed : 0%']);
});

it('the summary adds up alert counts that are sent as strings', () => {
  expect(countAlerts(summary)).toBe(133);
});
