// @vitest-environment node
import { readFile } from 'node:fs/promises';
import readExcelFile from 'read-excel-file/node';
import { expect, it } from 'vitest';
import { createExcelFile, SheetDocument } from './draw-sheet';

/**
 * `=1+1` and `0012` must come back as text, not as a formula or a number.
 */
const table: SheetDocument = {
  name: 'Stock: 3/2024 [all] of the northern depots',
  headers: ['Plate No', 'Sum'],
  headerColour: '#FFFF00',
  rows: [
    ['=1+1', 12.5],
    ['<b>&"ஸ்ரீ 深圳"</b>', 0],
    ['0012', -3],
  ],
  widths: [23, undefined, 60],
};

async function createAndRead(document: SheetDocument) {
  const [{ sheet, data }] = await readExcelFile(Buffer.from(await (await createExcelFile(document)).arrayBuffer()));
  return { sheet, data };
}

// The slice takes the header and three body rows, leaving out the empty row that follows the
// table. Each forbidden character in the name becomes a space before the cut to 31 characters.
it('a spreadsheet contains every value unchanged', async () => {
  const { sheet, data } = await createAndRead(table);
  expect(data.slice(0, 4)).toEqual([table.headers, ...table.rows]);
  expect(sheet).toBe('Stock  3 2024  all  of the nort');
});

// The heading takes five rows, so the table starts at index 5. The title in the third column
// widens the two-column table, hence the added `null`.
it('a spreadsheet shows the logo and the title above the table', async () => {
  const picture = await readFile('src/app/services/export/pictures/sheet.png');
  const { data } = await createAndRead({ ...table, heading: { title: 'Stock', logo: new Blob([picture]) } });
  expect(data[1][2]).toBe('Stock');
  expect(data.slice(5, 9)).toEqual([table.headers, ...table.rows].map(row => [...row, null]));
});

it('a spreadsheet has one heading for each group of columns', async () => {
  const groups = [
    { title: 'YEAR', span: 1 },
    { title: 'AIRLINK', span: 2 },
  ];
  // The empty header and the empty body cell read back as `null`.
  const headers = ['', 'Renewal', 'Active'];
  const { data } = await createAndRead({ ...table, groups, headers, rows: [[2026, 4, '']] });
  expect(data.slice(0, 3)).toEqual([
    ['YEAR', 'AIRLINK', null],
    [null, 'Renewal', 'Active'],
    [2026, 4, null],
  ]);
});
