import { Chart } from '@app/blocks/chart/chart';
import { ExecutiveSummary } from '@app/components/executive-summary-card/executive-summary-card.component';
import { durationHours } from '@app/services/dates';

export const partsOf = (summary: ExecutiveSummary) => [
  { type: 'Stop', colour: '#eb3636', duration: summary.stopDuration },
  { type: 'Running', colour: '#36eb9d', duration: summary.runningDuration },
  { type: 'Idle', colour: '#36a2eb', duration: summary.idleDuration },
  { type: 'Towed', colour: '#eb368d', duration: summary.towedDuration },
];

/** Counts arrive as numbers or as texts. */
export const alertsIn = ({ alertCount = {} }: ExecutiveSummary) =>
  Object.values(alertCount).reduce<number>((sum, count) => sum + (parseInt(String(count), 10) || 0), 0);

export function dayChart(summary: ExecutiveSummary): Chart {
  const parts = partsOf(summary);
  return {
    kind: 'ring',
    legend: false,
    categories: parts.map(({ type }) => type),
    colours: parts.map(({ colour }) => colour),
    series: [{ name: 'Yesterday', values: parts.map(({ duration }) => durationHours(duration)) }],
    tip: ({ category, share }) => [`${category} : ${Math.round(share)}%`],
  };
}
