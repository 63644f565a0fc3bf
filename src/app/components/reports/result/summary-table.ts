import { CellPart, FieldColumn } from '@app/blocks/data-grid/column';
import {
  alertsIn,
  type ExecutiveSummary,
  summaryColours,
} from '@app/components/executive-summary-card/executive-summary';

export interface SummaryRow extends ExecutiveSummary {
  plateOperGroup: string;
  alerts: string;
}

export const toSummaryRow = (row: ExecutiveSummary): SummaryRow => ({
  ...row,
  plateOperGroup: whose(row)
    .map(({ text }) => text)
    .filter(Boolean)
    .join(' | '),
  alerts: Object.entries(row.alertCount ?? {})
    .map(([type, count]) => `${type} ${count}`)
    .join(', '),
});

const picture = (name: string) => `assets/executive_summary_icon/${name}.svg`;

/** Some servers write plates as numbers. */
const whose = ({ plateNo, operatorName, groupName }: ExecutiveSummary): CellPart[] => [
  { text: String(plateNo ?? '').toUpperCase(), picture: picture('vehicle'), whole: true },
  { text: operatorName, picture: picture('operator') },
  { text: groupName, picture: picture('group') },
];

const alertParts = ({ alertCount }: SummaryRow) =>
  Object.entries(alertCount ?? {}).map(([text, count]): CellPart => ({ text, count }));

const columns: FieldColumn<SummaryRow>[] = [
  { field: 'plateOperGroup', title: 'Plate No. | Operator | Group', width: 290, parts: whose },
  { field: 'runningDuration', title: 'Running Duration', width: 120, colour: summaryColours.Running },
  { field: 'stopDuration', title: 'Stop Duration', width: 120, colour: summaryColours.Stop },
  { field: 'idleDuration', title: 'Idle Duration', width: 120, colour: summaryColours.Idle },
  { field: 'towedDuration', title: 'Towed Duration', width: 120, colour: summaryColours.Towed },
  { field: 'maxSpeed', title: 'Max Speed', kind: 'number' },
  { field: 'odometer', title: 'Odometer', kind: 'number' },
  { field: 'alerts', title: 'Alert Count', width: 300, parts: alertParts, sortValue: alertsIn },
  { field: 'begin', title: 'Begin Time', kind: 'date' },
  { field: 'beginLocation', title: 'Begin Location', width: 240, multiline: true },
  { field: 'end', title: 'End Time', kind: 'date' },
  { field: 'endLocation', title: 'End Location', width: 240, multiline: true },
];

export const summaryColumns = columns.map(column => ({ ...column, centred: true }));
