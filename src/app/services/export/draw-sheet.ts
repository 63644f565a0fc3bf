import writeExcelFile, { Feature, Image, Row } from 'write-excel-file/universal';

export interface SheetDocument {
  name: string;
  /** Shown above the table. The logo is a PNG that covers the cells A1 to B4, and the title is next to it. */
  heading?: { title: string; logo: Blob };
  /**
   * A row of headings above the column headers, each spanning one or more columns. If set, all table cells are centred.
   */
  groups?: HeaderGroup[];
  headers: string[];
  headerColour: string;
  rows: unknown[][];
  /** Column widths in characters. `undefined` means the default width. */
  widths: (number | undefined)[];
}

export interface HeaderGroup {
  title: string;
  span: number;
}

const border = { borderStyle: 'thin', borderColor: '#000000' } as const;

/** Creates an Excel file with a single sheet. The table is followed by an empty row. */
export function createExcelFile(sheetDocument: SheetDocument): Promise<Blob> {
  const { name, heading, groups, headers, headerColour, rows, widths } = sheetDocument;
  const headingRows = heading ? buildHeadingRows(heading.title) : [];
  const align = groups ? ('center' as const) : undefined;
  const toHeaderCell = (value: string) => ({ value, backgroundColor: headerColour, align, ...border });
  const toGroupCells = ({ title, span }: HeaderGroup) => {
    const coveredCells = Array<null>(span - 1).fill(null);
    return [{ ...toHeaderCell(title), columnSpan: span }, ...coveredCells];
  };
  const toBodyCell = (value: unknown) => (align ? { value: toCellValue(value), align } : toCellValue(value));

  const headerRow = headers.map(toHeaderCell);
  const headerRows: Row[] = groups ? [groups.flatMap(toGroupCells), headerRow] : [headerRow];
  const bodyRows = rows.map(row => row.map(toBodyCell));
  const emptyRow: Row = [];
  const images: Image[] = heading ? [{ ...logoPosition, content: heading.logo }] : [];
  const sheetName = toSheetName(name);
  return writeExcelFile(
    [...headingRows, ...headerRows, ...bodyRows, emptyRow],
    { sheet: sheetName, columns: widths.map(width => ({ width })), images, orientation: 'landscape' },
    { fontFamily: 'Calibri', features: [buildPrintSettings(sheetName, headingRows.length + 1, headerRows.length)] },
  ).toBlob();
}

/** Replaces characters that aren't allowed in sheet names with spaces, and truncates long names. */
function toSheetName(name: string) {
  const maxLength = 31;
  return name.replace(/[[\]/\\:*?]+/g, ' ').slice(0, maxLength);
}

/** Merges the cells A1 to B4 to make room for the logo, and puts the title next to it. */
const buildHeadingRows = (title: string): Row[] => [
  [{ value: '', columnSpan: 2, rowSpan: 4 }],
  [null, null, { value: title, fontWeight: 'bold', fontSize: 14 }],
  [],
  [],
  [],
];

/** Makes all columns fit on the width of a printed page, and repeats the header rows on every page. */
const buildPrintSettings = (sheetName: string, firstHeaderRow: number, headerRowCount: number): Feature<Blob> => {
  const lastHeaderRow = firstHeaderRow + headerRowCount - 1;
  const repeatedRows = `'${escapeXml(sheetName.replace(/'/g, "''"))}'!$${firstHeaderRow}:$${lastHeaderRow}`;
  const definedNames = `<definedNames><definedName name="_xlnm.Print_Titles" localSheetId="0">${repeatedRows}</definedName></definedNames>`;
  return {
    files: {
      transform: {
        'xl/workbook.xml': { transform: xml => xml.replace('<definedNames/>', () => definedNames) },
        'xl/worksheets/sheet{id}.xml': {
          transform: xml =>
            xml
              .replace(/<worksheet[^>]*>/, '$&<sheetPr><pageSetUpPr fitToPage="1"/></sheetPr>')
              .replace('<pageSetup ', '<pageSetup fitToHeight="0" '),
        },
      },
    },
  };
};

const escapeXml = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;');

/**
 * Converts a value to the content of a cell. Strings always stay strings, even if they look like numbers. Long numbers
 * become strings too, because spreadsheet programs would show them rounded, e.g. as 8.9E+18.
 */
const toCellValue = (value: unknown) =>
  typeof value === 'number' && Math.abs(value) < 1e11 ? value : String(value ?? '').replace(/[^\P{Cc}\t\n\r]/gu, '');

const logoPosition = {
  contentType: 'image/png',
  width: 290,
  height: 80,
  dpi: 96,
  anchor: { row: 1, column: 1 },
};
