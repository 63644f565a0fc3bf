import { Chart } from '@app/blocks/chart/chart';
import { toHours, formatDuration } from '@app/services/dates';
import { parseWholeNumber } from '@app/services/numbers';

/** A vehicle's activity over a period. Durations are formatted as "days:hours:minutes:seconds". */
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
  /** Number of alerts, keyed by alert type. */
  alertCount?: Record<string, number | string>;
}

export const summaryColours = { Stop: '#eb3636', Running: '#36eb9d', Idle: '#36a2eb', Towed: '#eb368d' };

export const getStatusDurations = ({
  stopDuration,
  runningDuration,
  idleDuration,
  towedDuration,
}: ExecutiveSummary) => [
  { type: 'Stop', colour: summaryColours.Stop, duration: stopDuration },
  { type: 'Running', colour: summaryColours.Running, duration: runningDuration },
  { type: 'Idle', colour: summaryColours.Idle, duration: idleDuration },
  { type: 'Towed', colour: summaryColours.Towed, duration: towedDuration },
];

/** Adds up the alerts of all types. Servers send the counts as either numbers or strings. */
export const countAlerts = ({ alertCount }: ExecutiveSummary) =>
  Object.values(alertCount ?? {}).reduce<number>((sum, count) => sum + parseWholeNumber(count), 0);

/** Builds a ring chart that shows how long the vehicle spent in each status. */
export function buildSummaryChart(title: string, summary: ExecutiveSummary): Chart {
  const statuses = getStatusDurations(summary);
  return {
    kind: 'ring',
    categories: statuses.map(({ type }) => type),
    colours: statuses.map(({ colour }) => colour),
    series: [
      {
        name: title,
        values: statuses.map(({ duration }) => toHours(duration)),
        texts: statuses.map(({ duration }) => formatDuration(duration)),
      },
    ],
    tooltip: ({ category, percentage }) => [`${category} : ${Math.round(percentage)}%`],
  };
}
