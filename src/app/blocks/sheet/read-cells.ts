import { readSheet, SheetNotFoundError } from 'read-excel-file/universal';
import { Cell, SheetProblem } from './sheet';

const day = 86_400;
/** The serial number of 1 January 1970. */
const firstDay = 25_569;

/** Dates come from the reader as dates, and go back to the number that the sheet stores, exact to the second. */
const stored = (cell: unknown) =>
  cell instanceof Date ? Math.round(cell.getTime() / 1000) / day + firstDay : (cell as Cell);

/** All cells of one sheet, row by row from its first. */
export async function readCells(file: Blob, sheet = 'Sheet1'): Promise<Cell[][]> {
  try {
    const rows = await readSheet(file, sheet, { trim: false });
    return rows.map(row => row.map(stored));
  } catch (error) {
    throw new SheetProblem(
      error instanceof SheetNotFoundError ? `There is no sheet named ${sheet}` : 'This file can’t be read',
    );
  }
}
