import { expect, it } from 'vitest';
import { exportTable, groupedHeadings } from '../grid-export';
import { cellText, FieldColumn, sortValueOf } from './column';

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
] as const)('sorts a %s by what it means', (kind, totals, sorted) => {
  const order = sortValueOf(column(kind))!;
  const rows = totals.map(total => ({ no: '', total }));
  expect(rows.sort((a, b) => (order(a) < order(b) ? -1 : 1)).map(({ total }) => total)).toEqual(sorted);
});

it('shows amounts with two decimals or three, and leaves alone what is none', () => {
  const texts = ['1234.5', '12,500', 0, 12.345, null, 'on request'].map(total =>
    cellText(column('amount'), { no: '', total }, { text: '--' }),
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
] as const)('shows as a %s what is written as %s', (kind, total, text) =>
  expect(cellText(column(kind), { no: '', total }, { text: '' })).toBe(text),
);

it('writes files with the values as they came, and a number where the list shows one for a missing number', () => {
  const rows = ['A', ''].map(no => ({ total: null, no, secret: 1 }));
  const shown = [{ field: 'no', title: 'No' } as const, column('number')];
  expect(exportTable<Invoice>(rows, shown, { text: '0' })).toEqual({
    headers: ['total', 'no'],
    data: [
      [0, 'A'],
      [0, ''],
    ],
  });
  expect(exportTable<Invoice>(rows, shown, { text: '---' }, [column()]).data).toEqual([[null], [null]]);
});

it('writes every column into files that any record has, in the order in which they first come', () => {
  const rows = [{ no: 'A' }, { total: 2, no: 'B' }] as Invoice[];
  expect(exportTable<Invoice>(rows, [column(), { field: 'no', title: 'No' }], { text: '' })).toEqual({
    headers: ['no', 'total'],
    data: [
      ['A', undefined],
      ['B', 2],
    ],
  });
});

it('counts in spreadsheets what a list shows as numbers, whose texts stay texts', () => {
  const rows = ['+12.50', '1,800.00', 'on request', '123456789012'].map(total => ({ no: '007', total }));
  const shown = [{ field: 'no', title: 'No' } as const, column('amount')];
  const { data } = exportTable<Invoice>(rows, shown, { text: '' }, shown, true);
  expect(data).toEqual([12.5, 1800, 'on request', '123456789012'].map(total => ['007', total]));
});

it('puts the headings of a group beneath it, and the others beside it', () => {
  const of = (title: string, group?: string) => ({ ...column(), title, group });
  const shown = [of('Year'), of('Renewal', 'Airlink'), of('Active', 'Airlink'), of('Renewal', 'Vocal'), of('Sum')];
  expect(groupedHeadings(shown)).toEqual({
    groups: [
      { title: 'Year', span: 1 },
      { title: 'Airlink', span: 2 },
      { title: 'Vocal', span: 1 },
      { title: 'Sum', span: 1 },
    ],
    headers: ['', 'Renewal', 'Active', 'Renewal', ''],
  });
});
