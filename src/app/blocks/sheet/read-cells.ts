import { readSheet, SheetNotFoundError } from 'read-excel-file/universal';
import { CellPosition } from './inspect-workbook';
import { Cell, failedFormula, SheetError } from './sheet';

const secondsPerDay = 86_400;
/** 1 January 1970 as a spreadsheet serial number. */
const epochSerialNumber = 25_569;

/**
 * Converts a cell back to the value stored in the sheet. The library turns dates into `Date` objects, so we turn them
 * back into serial numbers, rounded to the second. We also round numbers to 15 digits, as spreadsheet programs do, so
 * that 4.35 × 100 is 435 rather than 434.99999999999994.
 */
function toStoredValue(cell: unknown) {
  if (cell instanceof Date) return Math.round(cell.getTime() / 1000) / secondsPerDay + epochSerialNumber;
  return typeof cell === 'number' ? Number(cell.toPrecision(15)) : (cell as Cell);
}

/**
 * Reads all cells of a sheet, row by row. The library returns failed formulas as empty cells, so pass their positions
 * in `failedCells` to have them marked.
 */
export async function readCells(file: Blob, sheetName = 'Sheet1', failedCells: CellPosition[] = []): Promise<Cell[][]> {
  try {
    const rows = await readSheet(file, sheetName, { trim: false });
    const cells: Cell[][] = rows.map(row => row.map(toStoredValue));
    for (const [row, column] of failedCells) {
      // The library may skip rows that contain only failed cells.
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
