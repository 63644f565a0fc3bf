import { Chart } from '@app/blocks/chart/chart';
import { toHours, formatDuration } from '@app/services/dates';
import { parseWholeNumber } from '@app/services/numbers';

/** What a vehicle did in a period. Durations are "days:hours:minutes:seconds". */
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
  /** Alert type → number of alerts. */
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

/** Returns the total number of alerts. Servers send the counts as numbers or as strings. */
export const countAlerts = ({ alertCount }: ExecutiveSummary) =>
  Object.values(alertCount ?? {}).reduce<number>((sum, count) => sum + parseWholeNumber(count), 0);

/** Builds a ring chart of the time that the vehicle spent in each status. */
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
