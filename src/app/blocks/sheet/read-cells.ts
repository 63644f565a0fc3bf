import { readSheet, SheetNotFoundError } from 'read-excel-file/universal';
import { CellPosition } from './inspect-workbook';
import { Cell, failedFormula, SheetError } from './sheet';

const day = 86_400;
/** The serial number of 1 January 1970. */
const firstDay = 25_569;

/**
 * Dates come from the reader as dates, and go back to the number that the sheet stores, exact to the second. Numbers
 * have the fifteen digits that spreadsheet programs show: 4.35 × 100 is 435, not 434.99999999999994.
 */
function stored(cell: unknown) {
  if (cell instanceof Date) return Math.round(cell.getTime() / 1000) / day + firstDay;
  return typeof cell === 'number' ? Number(cell.toPrecision(15)) : (cell as Cell);
}

/** All cells of one sheet, row by row from its first, with the ones whose formulas are known to have failed. */
export async function readCells(file: Blob, sheet = 'Sheet1', failures: CellPosition[] = []): Promise<Cell[][]> {
  try {
    const rows = await readSheet(file, sheet, { trim: false });
    const cells: Cell[][] = rows.map(row => row.map(stored));
    for (const [row, column] of failures) (cells[row - 1] ??= [])[column - 1] = failedFormula;
    return cells;
  } catch (error) {
    throw new SheetError(
      error instanceof SheetNotFoundError ? `There is no sheet named ${sheet}` : 'This file can’t be read',
    );
  }
}
