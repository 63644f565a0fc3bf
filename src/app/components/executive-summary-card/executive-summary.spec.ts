import { expect, it } from 'vitest';
import { toPoint, Tooltip } from '@app/blocks/chart/chart';
import { alertsIn, ExecutiveSummary, summaryChart } from './executive-summary';

const summary = {
  stopDuration: '0:05:30:00',
  runningDuration: '0:02:00:00',
  idleDuration: '0:00:30:00',
  towedDuration: '0:00:00:00',
  alertCount: { OVERSPEED: '45', STOP: 78, POWERCUT: '10' },
} as unknown as ExecutiveSummary;

it('tells the shares of the time in whole per cent', () => {
  const chart = summaryChart('Yesterday', summary);
  const tips = chart.categories.map((_, i) => (chart.tooltip as Tooltip)(toPoint(chart, 0, i)).join(''));
  expect(tips).toEqual(['Stop : 69%', 'Running : 25%', 'Idle : 6%', 'Towed : 0%']);
});

it('adds up alerts that are counted in texts', () => {
  expect(alertsIn(summary)).toBe(133);
});
