import { expect, it } from 'vitest';
import { pointOf, Tip } from '@app/blocks/chart/chart';
import { ExecutiveSummary } from '@app/components/executive-summary-card/executive-summary-card.component';
import { dayChart, totalCount } from './day-chart';

const summary = {
  stopDuration: '5.5',
  runningDuration: '2',
  idleDuration: '0.5',
  towedDuration: '0',
  alertCount: { OVERSPEED: '45', STOP: 78, POWERCUT: '10' },
} as unknown as ExecutiveSummary;

it('tells the shares of the day in whole per cent', () => {
  const chart = dayChart(summary, Number);
  const tips = chart.categories.map((_, i) => (chart.tip as Tip)(pointOf(chart, 0, i)).join(''));
  expect(tips).toEqual(['Stop : 69%', 'Running : 25%', 'Idle : 6%', 'Towed : 0%']);
});

it('adds up alerts that are counted in texts', () => {
  expect(totalCount(summary)).toBe(133);
});
