import { expect, it } from 'vitest';
import type { ExecutiveSummary } from '@app/components/executive-summary-card/executive-summary';
import { toSummaryRow } from './summary-table';

it.each([
  [{ plateNo: 'ka01', operatorName: 'Ravi', groupName: '' }, 'KA01 | Ravi'],
  [{ plateNo: 4711 }, '4711'],
  [{ plateNo: null, groupName: 'North' }, 'North'],
])('tells whom the row %j is about', (row, text) =>
  expect(toSummaryRow(row as unknown as ExecutiveSummary).plateOperGroup).toBe(text),
);
