import { expect, it } from 'vitest';
import { buildExportTable, buildGroupedHeadings } from '../grid-export';
import { getCellText, FieldColumn, createSortValueGetter } from './column';

interface Invoice {
  no: string;
  total: string | number | null;
}

const column = (kind?: FieldColumn<Invoice>['kind']): FieldColumn<Invoice> => ({
  field: 'total',
  title: 'Total',
  kind,
});

it.each([
  ['number', ['1,25,000.00', '10', 9, '', '-2.5'], ['', '-2.5', 9, '10', '1,25,000.00']],
  ['date', ['01-Mar-2026', '2025-12-31', '02/01/2026 10:00'], ['2025-12-31', '02/01/2026 10:00', '01-Mar-2026']],
] as const)('a column of the kind %s is sorted by value', (kind, totals, sorted) => {
  const sortValue = createSortValueGetter(column(kind))!;
  const rows = totals.map(total => ({ no: '', total }));
  expect(rows.sort((a, b) => (sortValue(a) < sortValue(b) ? -1 : 1)).map(({ total }) => total)).toEqual(sorted);
});

it('amounts have two or three decimals, and other texts stay as they are', () => {
  const texts = ['1234.5', '12,500', 0, 12.345, null, 'on request'].map(total =>
    getCellText(column('amount'), { no: '', total }, { text: '--' }),
  );
  expect(texts).toEqual(['1,234.50', '12,500.00', '0.00', '12.345', '--', 'on request']);
});

it.each([
  ['day', '2026-03-05 00:00:00', '2026-03-05'],
  ['day', '05-03-2026T00:00', '05-03-2026'],
  ['day', 'Mar 5, 2026 12:00:00 AM', 'Mar 5, 2026'],
  ['day', '2026-03-04T18:30:00.000+0000', '2026-03-05'],
  ['day', 'Thu Mar 05 10:00:00 IST 2026', 'Thu Mar 05 10:00:00 IST 2026'],
  ['day', 1_772_649_000_000, '2026-03-05'],
  ['date', 1_772_649_000_000, '2026-03-05 00:00:00'],
  ['date', '05-Mar-2026 6:30 PM', '05-Mar-2026 6:30 PM'],
] as const)('a column of the kind %s shows %s as %s', (kind, value, text) =>
  expect(getCellText(column(kind), { no: '', total: value }, { text: '' })).toBe(text),
);

it("files contain the server's values, and a number for missing ones if the list shows one", () => {
  const rows = ['A', ''].map(no => ({ total: null, no, secret: 1 }));
  const listColumns = [{ field: 'no', title: 'No' } as const, column('number')];
  expect(buildExportTable<Invoice>(rows, { listColumns, emptyCells: { text: '0' } })).toEqual({
    headers: ['total', 'no'],
    data: [
      [0, 'A'],
      [0, ''],
    ],
  });
  expect(
    buildExportTable<Invoice>(rows, { listColumns, emptyCells: { text: '---' }, fileColumns: [column()] }).data,
  ).toEqual([[null], [null]]);
});

it('files contain dates as the server writes them, but no timestamps', () => {
  const rows = [1_772_649_000_000, '05-Mar-2026 6:30 PM'].map(total => ({ no: '', total }));
  const { data } = buildExportTable<Invoice>(rows, {
    listColumns: [column('date')],
    emptyCells: { text: '' },
    fileColumns: [column()],
  });
  expect(data).toEqual([['2026-03-05 00:00:00'], ['05-Mar-2026 6:30 PM']]);
});

it('files contain all columns, even if the first record lacks some fields', () => {
  const rows = [{ no: 'A' }, { total: 2, no: 'B' }] as Invoice[];
  const listColumns = [column(), { field: 'no', title: 'No' } as const];
  expect(buildExportTable<Invoice>(rows, { listColumns, emptyCells: { text: '' } })).toEqual({
    headers: ['no', 'total'],
    data: [
      ['A', undefined],
      ['B', 2],
    ],
  });
});

it('spreadsheets contain numbers for numeric columns, and text for identifiers', () => {
  const rows = ['+12.50', '1,800.00', 'on request', '123456789012'].map(total => ({ no: '007', total }));
  const listColumns = [{ field: 'no', title: 'No' } as const, column('amount')];
  const { data } = buildExportTable<Invoice>(rows, {
    listColumns,
    emptyCells: { text: '' },
    fileColumns: listColumns,
    convertNumbers: true,
  });
  expect(data).toEqual([12.5, 1800, 'on request', '123456789012'].map(total => ['007', total]));
});

it('grouped columns have their titles beneath the heading of the group', () => {
  const createColumn = (title: string, group?: string) => ({ ...column(), title, group });
  const columns = [
    createColumn('Year'),
    createColumn('Renewal', 'Airlink'),
    createColumn('Active', 'Airlink'),
    createColumn('Renewal', 'Vocal'),
    createColumn('Sum'),
  ];
  expect(buildGroupedHeadings(columns)).toEqual({
    groups: [
      { title: 'Year', span: 1 },
      { title: 'Airlink', span: 2 },
      { title: 'Vocal', span: 1 },
      { title: 'Sum', span: 1 },
    ],
    headers: ['', 'Renewal', 'Active', 'Renewal', ''],
  });
});
