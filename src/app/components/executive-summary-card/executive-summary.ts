import { Chart } from '@app/blocks/chart/chart';
import { durationInHours, formatDuration } from '@app/services/dates';
import { parseCount } from '@app/services/numbers';

/** What a vehicle did in a period. Durations are days, hours, minutes and seconds, joined by colons. */
export interface ExecutiveSummary {
  plateNo: string;
  operatorName?: string;
  groupName?: string;
  begin: string;
  beginLocation: string;
  end: string;
  endLocation: string;
  maxSpeed?: number | string | null;
  odometer: number | string;
  runningDuration: string;
  stopDuration: string;
  idleDuration: string;
  towedDuration: string;
  /** Type of alert → how many there were. */
  alertCount?: Record<string, number | string>;
}

export const summaryColours = { Stop: '#eb3636', Running: '#36eb9d', Idle: '#36a2eb', Towed: '#eb368d' };

export const partsOf = ({ stopDuration, runningDuration, idleDuration, towedDuration }: ExecutiveSummary) => [
  { type: 'Stop', colour: summaryColours.Stop, duration: stopDuration },
  { type: 'Running', colour: summaryColours.Running, duration: runningDuration },
  { type: 'Idle', colour: summaryColours.Idle, duration: idleDuration },
  { type: 'Towed', colour: summaryColours.Towed, duration: towedDuration },
];

/** Counts arrive as numbers or as texts. */
export const alertsIn = ({ alertCount }: ExecutiveSummary) =>
  Object.values(alertCount ?? {}).reduce<number>((sum, count) => sum + parseCount(count), 0);

/** How the period was spent. */
export function summaryChart(name: string, summary: ExecutiveSummary): Chart {
  const parts = partsOf(summary);
  return {
    kind: 'ring',
    categories: parts.map(({ type }) => type),
    colours: parts.map(({ colour }) => colour),
    series: [
      {
        name,
        values: parts.map(({ duration }) => durationInHours(duration)),
        texts: parts.map(({ duration }) => formatDuration(duration)),
      },
    ],
    tooltip: ({ category, share }) => [`${category} : ${Math.round(share)}%`],
  };
}
