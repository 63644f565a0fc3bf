// @vitest-environment node
import { expect, it } from 'vitest';
import writeExcelFile, { Feature, SheetData } from 'write-excel-file/universal';
import { readCells } from './read-cells';
import { inspectWorkbook } from './inspect-workbook';
import { parseRecords, Sheet } from './sheet';

interface Device {
  imei: string;
  sim2: string;
  comment: string;
  price: number;
  when: number;
  createdby: string;
  iccid: string;
  tag: string;
  simplan: string;
  phone: string;
  status: string;
  rate: string;
}

async function readSheet(rows: SheetData, options: Sheet<Device>, sheet = 'Sheet1', features: Feature<Blob>[] = []) {
  const file = await writeExcelFile(rows, { sheet, dateFormat: 'dd/mm/yyyy' }, { features }).toBlob();
  const { failedCells } = await inspectWorkbook(file, 'Sheet1');
  return parseRecords(await readCells(file, 'Sheet1', failedCells), options);
}
const readRecords = async (...args: Parameters<typeof readSheet>) => (await readSheet(...args)).records;

/** Edits the file's XML to imitate spreadsheets from other programs. */
const editXml = (edit: (xml: string) => string): Feature<Blob>[] => {
  const transform = { transform: edit };
  return [{ files: { transform: { 'xl/workbook.xml': transform, 'xl/worksheets/sheet{id}.xml': transform } } }];
};

const columns: Sheet<Device>['columns'] = {
  imei: { column: 'IMEI_NO', kind: 'required' },
  sim2: 'textOrPlaceholder',
  comment: 'optional',
  price: 'raw',
  when: 'raw',
};
const header = ['IMEI_NO', 'sim2', 'comment', 'price', 'when', 'MODEL'];

it('columns of a spreadsheet are converted according to their kinds, and blank rows are skipped', async () => {
  const rows: SheetData = [
    header,
    [358899051234567, 5754100012345, ' new ', 12.5, new Date('2026-03-01T12:00:00Z'), 4],
    [],
    [null, ' '],
    [' 358899051234568 ', null, ' ', null, null, 'Total'],
  ];
  const records = [
    { imei: '358899051234567', sim2: '5754100012345', comment: 'new', price: 12.5, when: 46082.5 },
    { imei: '358899051234568', sim2: 'undefined', comment: '' },
  ];
  expect(await readRecords(rows, { columns })).toEqual(records);
  expect(await readRecords(rows, { columns, includeOtherColumns: true, addedValues: { createdby: 'u1' } })).toEqual([
    { ...records[0], MODEL: 4, createdby: 'u1' },
    { ...records[1], MODEL: 'Total', createdby: 'u1' },
  ]);
});

it.each<[keyof Device, unknown, unknown]>([
  ['price', 4.35 * 100, 435],
  ['price', 0.1 + 0.2, 0.3],
  ['imei', "'358899012345678", '358899012345678'],
  ['imei', '\u202a35-889901-234567-8\u202c', '358899012345678'],
  ['imei', '8991 0734\u200b1123 4567 890', '8991 07341123 4567 890'],
  ['imei', '358899000000000', '358899000000000'],
  ['iccid', '8991 0734\u200b1123 4567 890', '8991073411234567890'],
  ['iccid', "'8991 0734 1123 4567 890F", '8991073411234567890F'],
  ['sim2', "'57541 00012345", '5754100012345'],
  ['sim2', '9000000001 9000000002', '9000000001 9000000002'],
  ['comment', '2026-03-15 2027-03-15', '2026-03-15 2027-03-15'],
  ['comment', 'From the total', 'From the total'],
  ['simplan', '2026-03 2027-03', '2026-03 2027-03'],
  ['tag', ' 8300100001 ', '8300100001'],
  ['tag', '83-001 00001\u200b ', '83-001 00001'],
  ['phone', '90000 00099', '9000000099'],
  ['phone', '\u202a+91 90000-00099\u202c', '9000000099'],
  ['phone', '090000 00099', '9000000099'],
  ['phone', 919000000099, '9000000099'],
  ['phone', '9100000099', '9100000099'],
  ['phone', '-', ''],
  ['rate', ' 1,25,000.50\u200b', '125000.50'],
  ['rate', 0, '0'],
  ['status', 'active', 'Active'],
  ['status', ' 2  YEARS ', '2 Year'],
  ['status', 'Blocked', 'Blocked'],
])('the column %s of a spreadsheet converts the cell %j to %j', async (key, cell, value) => {
  const columns = { [key]: key === 'price' ? 'raw' : key === 'rate' ? 'required' : 'untrimmed' };
  const formats = { tag: 'code', phone: 'phone', rate: 'amount', status: ['Active', '1 Year', '2 Year'] } as const;
  expect(await readRecords([[key], [cell]] as SheetData, { columns, formats })).toEqual([{ [key]: value }]);
});

it('typed columns keep blanks and ignore zero, and rows with only a serial number are skipped', async () => {
  const cells = [' 12 ', 12.5, 0, false, '0', null].map((cell, i) => [cell, i + 1]);
  const records = await readRecords([['sim2', 'S.No'], ...cells], { columns: { sim2: 'untrimmed' } });
  expect(records.map(({ sim2 }) => sim2)).toEqual([' 12 ', '12.5', '', '', '0']);
});

const dated: Sheet<Device> = {
  columns: { createdby: 'raw', when: 'raw' },
  dates: { createdby: 'upToToday', when: { notBefore: 'createdby' } },
};

it('date columns are converted to the format of the servers', async () => {
  const cells = [46022, 46022.5, new Date('2025-12-31'), '2025-12-31', ' '].map(cell => ['2025-12-31', cell]);
  const records = await readRecords([['createdby', 'when'], ...cells], dated);
  const day = '2025-12-31';
  expect(records.map(({ when }) => when)).toEqual([day, day, day, day, undefined]);
});

it('date columns that allow other texts still convert dates', async () => {
  const cells = [new Date('2026-03-01'), 'Mar 2026', null].map(cell => ['1', cell]);
  const options: Sheet<Device> = {
    columns: { imei: 'required', sim2: 'textOrPlaceholder' },
    dates: { sim2: 'orText' },
  };
  const records = await readRecords([['imei', 'sim2'], ...cells], options);
  expect(records.map(({ sim2 }) => sim2)).toEqual(['2026-03-01', 'Mar 2026', 'undefined']);
});

it.each([
  ['15/01/2026', null, 'Row 3: createdby is not a valid date'],
  ['2026-02-30', null, 'Row 3: createdby is not a valid date'],
  ['9999-01-01', null, 'Row 3: createdby is in the future'],
  ['2026-01-15', 'soon', 'Row 3: when is not a valid date'],
  ['2026-01-15', '2026-01-14', 'Row 3: when is before createdby'],
])('a spreadsheet with the dates %s and %s is refused', async (from, to, reason) => {
  const rows = [
    ['createdby', 'when'],
    ['2025-01-01', '9999-01-01'],
    [from, to],
  ];
  await expect(readRecords(rows, dated)).rejects.toThrow(reason);
});

it('the headings of a spreadsheet can be further down', async () => {
  const records = await readRecords([['Payments'], ['price', 'IMEI_NO'], [1, 'A']], { columns, headerRow: 2 });
  expect(records).toEqual([{ imei: 'A', sim2: 'undefined', comment: '', price: 1 }]);
});

it.each(['\n', '\r\n', '_x000D_\n'])('a column is found if its heading contains the line break %j', async lineBreak => {
  const dated: Sheet<Device>['columns'] = { when: { column: 'Date\n(DDMMYY)', kind: 'required' } };
  expect(await readRecords([[`Date${lineBreak}(DDMMYY)`], ['010326']], { columns: dated })).toEqual([
    { when: '010326' },
  ]);
});

it.each([
  ['an empty required cell', [['IMEI_NO', 'price'], ['1'], [null, 5]], 'Row 3 has no IMEI_NO'],
  ['a failed look-up in a required cell', [['IMEI_NO'], ['#N/A']], 'Row 2 has no IMEI_NO'],
  ['an IMEI of invisible characters', [['IMEI_NO'], ['\u200b']], 'Row 2 has no IMEI_NO'],
  ['an empty first row', [[], ['IMEI_NO'], ['1']], 'Row 1 has no column IMEI_NO'],
  [
    'a heading with another notation',
    [['Imei no '], ['1']],
    'Row 1 has the column “Imei no ”. It must be named IMEI_NO.',
  ],
  ['a text that is too long for a cell', [header, ['1', '7'.repeat(40_000)]], 'Row 2: sim2 is too long'],
  ['an ICCID stored as a number', [header, ['1'], ['2', 8991073411234567000]], 'Row 3: sim2 has lost digits'],
  ['an IMEI that was shortened in a CSV file', [['IMEI_NO'], [358899000000000]], 'Row 2: IMEI_NO has lost digits'],
  ['a shortened IMEI that is stored as text', [['IMEI_NO'], ['8.99107E+18']], 'Row 2: IMEI_NO has lost digits'],
  [
    'an incomplete phone number',
    [header, ['1', null, null, null, null, '90000']],
    'Row 2: MODEL must be a single ten-digit number',
  ],
  ['a price that is not a number', [header, ['1', null, null, '12 or 13']], 'Row 2: price must be a number, not “12'],
  [
    'two phone numbers',
    [header, ['1', null, null, null, null, '9000000001/9000000002']],
    'Row 2: MODEL must be a single ten-digit number',
  ],
])('a spreadsheet is refused because of %s', async (_, rows, reason) => {
  const options: Sheet<Device> = { columns: { ...columns, phone: { column: 'MODEL', kind: 'untrimmed' } } };
  await expect(readRecords(rows, { ...options, formats: { phone: 'phone', price: 'amount' } })).rejects.toThrow(reason);
});

it('a failed formula refuses the spreadsheet in a record, but not beneath the table', async () => {
  const failing = editXml(xml =>
    xml.replace(/<c r="(.)([34])".*?<\/c>/g, '<c r="$1$2" t="e"><f>1/0</f><v>#DIV/0!</v></c>'),
  );
  const readFailing = (...rows: SheetData) => readRecords(rows, { columns: { sim2: 'untrimmed' } }, 'Sheet1', failing);
  const [header, first] = [
    ['sim2', 'Plate'],
    ['1', 'A'],
  ];
  expect(await readFailing(header, first, ['fails', 'fails'], ['fails'])).toEqual([{ sim2: '1' }]);
  expect(await readFailing(header, first, [null, 'fails'], [], ['2'])).toEqual([{ sim2: '1' }, { sim2: '2' }]);
  await expect(readFailing(header, first, ['fails'], [], ['2'])).rejects.toThrow('Row 3 has no sim2');
  await expect(readFailing(['sim2'], ['1'], ['fails'])).rejects.toThrow('Row 3 has no sim2');
});

it.each<[SheetData[number], boolean]>([
  [['Total Strength', 45], true],
  [['Total Strength: 45'], true],
  [[null, 'Grand Total : 45'], true],
  [['Total', 'Rs. 4,500', null, 'Class teacher'], true],
  [['Grand Total:', 45, 42, 'Rs. 4,500'], true],
  [['Total Kumar', 7, '+91 90000 00099', 'Class 5'], false],
  [['Asha', 7], false],
])('the row %j beneath a list of students counts as a total: %j', async (row, isTotal) => {
  const header = ['comment', 'price', 'sim2', 'tag'];
  const summary = [['Boys: 20'], ['Girls: 25']];
  const students = [['Nila', 1, '9000000001', 'Class 5'], ['Arun']];
  const rows = [header, ...students, [], ...summary, row, [], [null, null, null, 'Principal']];
  const { totalRowNumber } = await readSheet(rows, { columns: { comment: 'untrimmed', price: 'untrimmed' } });
  expect(totalRowNumber).toBe(isTotal ? 7 : undefined);
});

it('a spreadsheet can have XML tags with a prefix', async () => {
  const prefixed = editXml(xml =>
    xml.replace(/<(\/?)(workbook|sheets?|worksheet|sheetData|row|c|v)\b/g, '<$1x:$2').replace('xmlns=', 'xmlns:x='),
  );
  expect(await readRecords([['sim2'], ['1']], { columns: { sim2: 'untrimmed' } }, 'Sheet1', prefixed)).toEqual([
    { sim2: '1' },
  ]);
});

it('a file without the expected sheet, or of another type, is refused', async () => {
  await expect(readRecords([header], { columns }, 'Devices')).rejects.toThrow('There is no sheet named Sheet1');
  await expect(readCells(new Blob(['imei\n1']), 'Sheet1')).rejects.toThrow('can’t be read');
});

it('a sheet that must be the first one is refused in another position', async () => {
  const file = await writeExcelFile([
    { data: [['Notes']], sheet: 'Notes' },
    { data: [['IMEI_NO'], ['1']], sheet: 'Sheet1' },
  ]).toBlob();
  await expect(inspectWorkbook(file, 'Sheet1', { mustBeFirstSheet: true })).rejects.toThrow(
    'first sheet must be named Sheet1',
  );
  expect(await inspectWorkbook(file, 'Sheet1')).toMatchObject({ hiddenRowCount: 0 });
  expect(await inspectWorkbook(file, 'Notes', { mustBeFirstSheet: true })).toMatchObject({ hiddenRowCount: 0 });
});

it('filtered rows of a spreadsheet are counted, and a cell far outside the table is refused', async () => {
  const inspect = async (features: Feature<Blob>[]) => {
    const file = writeExcelFile([['IMEI_NO'], ['1'], ['2'], ['3']], { sheet: 'Sheet1' }, { features });
    return inspectWorkbook(await file.toBlob(), 'Sheet1');
  };
  const hiding = editXml(xml => xml.replace(/<row r="([23])"/g, '<row r="$1" hidden="1"'));
  expect(await inspect(hiding)).toMatchObject({ hiddenRowCount: 2 });
  await expect(inspect(editXml(xml => xml.replace('"A4"', '"XFD4"')))).rejects.toThrow(
    'Cell XFD4 is far outside the table',
  );
});
