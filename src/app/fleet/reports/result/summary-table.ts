import { FieldColumn } from '@app/blocks/data-grid/column';
import type { ExecutiveSummary } from '@app/components/executive-summary-card/executive-summary-card.component';

export interface SummaryRow extends Omit<ExecutiveSummary, 'alertCount'> {
  plateOperGroup: string;
  alerts: string;
}

export const tableRow = ({ alertCount, ...row }: ExecutiveSummary): SummaryRow => ({
  ...row,
  plateOperGroup: [row.plateNo.toUpperCase(), row.operatorName, row.groupName].filter(Boolean).join(' | '),
  alerts: Object.entries(alertCount ?? {})
    .map(([type, count]) => `${type} ${count}`)
    .join(', '),
});

export const summaryTable: FieldColumn<SummaryRow>[] = [
  { field: 'plateOperGroup', title: 'Plate No. | Operator | Group', width: 320, lines: true },
  { field: 'runningDuration', title: 'Running Duration', width: 150 },
  { field: 'stopDuration', title: 'Stop Duration', width: 150 },
  { field: 'idleDuration', title: 'Idle Duration', width: 150 },
  { field: 'towedDuration', title: 'Towed Duration', width: 150 },
  { field: 'maxSpeed', title: 'Max Speed', width: 120, kind: 'number' },
  { field: 'odometer', title: 'Odometer', width: 120, kind: 'number' },
  { field: 'alerts', title: 'Alert Count', width: 240, lines: true },
  { field: 'begin', title: 'Begin Time', width: 170, kind: 'date' },
  { field: 'beginLocation', title: 'Begin Location', width: 240, lines: true },
  { field: 'end', title: 'End Time', width: 170, kind: 'date' },
  { field: 'endLocation', title: 'End Location', width: 240, lines: true },
];
