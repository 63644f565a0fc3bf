import { expect, it } from 'vitest';
import { buildMonthlyColumns } from './dashboard-lists';

const row = { dealername: 'North', Mayinvoice: 1, Mayrequest: 2, Junerequest: 3, Juneinvoice: 0 };

it.each([
  [{}, ['Dealer Name']],
  [{ month: ['May'], data: [] }, ['Dealer Name']],
  [
    { month: ['May', 'June'], data: [{ dealername: 'South', Mayinvoice: 1 }, row] },
    ['Dealer Name', 'May Invoice', 'May Request', 'June Request', 'June Invoice'],
  ],
])('the summary %o has the columns %o', (summary, columns) => {
  const titles = buildMonthlyColumns(summary).map(
    column => ('group' in column ? `${column.group} ` : '') + column.title,
  );
  expect(titles).toEqual(columns);
});
