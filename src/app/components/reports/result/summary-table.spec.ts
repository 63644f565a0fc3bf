import { expect, it } from 'vitest';
import type { ExecutiveSummary } from '@app/components/executive-summary-card/executive-summary';
import { toSummaryRow } from './summary-table';

it.each([
  [{ plateNo: 'ka01', operatorName: 'Ravi', groupName: '' }, 'KA01 | Ravi'],
  [{ plateNo: 4711 }, '4711'],
  [{ plateNo: null, groupName: 'North' }, 'North'],
])('the summary table names the vehicle, operator and group of %j', (row, text) =>
  expect(toSummaryRow(row as unknown as ExecutiveSummary).plateOperGroup).toBe(text),
);
