import { CellPart, FieldColumn } from '@app/blocks/data-grid/column';
import {
  countAlerts,
  type ExecutiveSummary,
  summaryColours,
} from '@app/components/executive-summary-card/executive-summary';

/** A row of the summary table. The extra fields hold the text for columns that combine several values. */
export interface SummaryRow extends ExecutiveSummary {
  plateOperGroup: string;
  alerts: string;
}

export const toSummaryRow = (summary: ExecutiveSummary): SummaryRow => ({
  ...summary,
  plateOperGroup: buildVehicleParts(summary)
    .map(({ text }) => text)
    .filter(text => text)
    .join(' | '),
  alerts: Object.entries(summary.alertCount ?? {})
    .map(([type, count]) => `${type} ${count}`)
    .join(', '),
});

const getIconPath = (name: string) => `assets/executive_summary_icon/${name}.svg`;

const buildVehicleParts = ({ plateNo, operatorName, groupName }: ExecutiveSummary): CellPart[] => [
  // Some servers send plate numbers as numbers.
  { text: String(plateNo ?? '').toUpperCase(), picture: getIconPath('vehicle'), isFullWidth: true },
  { text: operatorName, picture: getIconPath('operator') },
  { text: groupName, picture: getIconPath('group') },
];

const buildAlertParts = ({ alertCount }: SummaryRow) =>
  Object.entries(alertCount ?? {}).map(([text, badge]): CellPart => ({ text, badge }));

const columns: FieldColumn<SummaryRow>[] = [
  { field: 'plateOperGroup', title: 'Plate No. | Operator | Group', width: 290, parts: buildVehicleParts },
  { field: 'runningDuration', title: 'Running Duration', width: 120, colour: summaryColours.Running },
  { field: 'stopDuration', title: 'Stop Duration', width: 120, colour: summaryColours.Stop },
  { field: 'idleDuration', title: 'Idle Duration', width: 120, colour: summaryColours.Idle },
  { field: 'towedDuration', title: 'Towed Duration', width: 120, colour: summaryColours.Towed },
  { field: 'maxSpeed', title: 'Max Speed', kind: 'number' },
  { field: 'odometer', title: 'Odometer', kind: 'number' },
  { field: 'alerts', title: 'Alert Count', width: 300, parts: buildAlertParts, sortValue: countAlerts },
  { field: 'begin', title: 'Begin Time', kind: 'date' },
  { field: 'beginLocation', title: 'Begin Location', width: 240, multiline: true },
  { field: 'end', title: 'End Time', kind: 'date' },
  { field: 'endLocation', title: 'End Location', width: 240, multiline: true },
];

export const summaryColumns = columns.map(column => ({ ...column, centred: true }));
