import { readSheet, SheetNotFoundError } from 'read-excel-file/universal';
import { CellPosition } from './inspect-workbook';
import { Cell, failedFormula, SheetError } from './sheet';

const secondsPerDay = 86_400;
/** The serial number of 1 January 1970 in spreadsheets. */
const epochSerialNumber = 25_569;

/**
 * Returns the value that the sheet stores. The library converts dates, so they are converted back to serial numbers,
 * exact to the second. Numbers are rounded to fifteen digits, as spreadsheet programs do: 4.35 × 100 is 435, not
 * 434.99999999999994.
 */
function toStoredValue(cell: unknown) {
  if (cell instanceof Date) return Math.round(cell.getTime() / 1000) / secondsPerDay + epochSerialNumber;
  return typeof cell === 'number' ? Number(cell.toPrecision(15)) : (cell as Cell);
}

/** Reads all cells of a sheet, row by row. `failedCells` are marked, because the library returns them as empty. */
export async function readCells(file: Blob, sheetName = 'Sheet1', failedCells: CellPosition[] = []): Promise<Cell[][]> {
  try {
    const rows = await readSheet(file, sheetName, { trim: false });
    const cells: Cell[][] = rows.map(row => row.map(toStoredValue));
    for (const [row, column] of failedCells) {
      // The library may leave out rows with only failed cells.
      cells[row - 1] ??= [];
      cells[row - 1][column - 1] = failedFormula;
    }
    return cells;
  } catch (error) {
    throw new SheetError(
      error instanceof SheetNotFoundError ? `There is no sheet named ${sheetName}` : 'This file can’t be read',
    );
  }
}
