import { parseDay, serialToIsoDate, toIsoDate } from '@app/services/dates';
import { parseNumber, removeThousandsSeparators } from '@app/services/numbers';
import { normalizeName } from '@app/services/normalize-name';

/** A cell's stored value, regardless of its display format. Dates are serial numbers, and empty cells are `null`. */
export type Cell = string | number | boolean | null;

/**
 * How to convert the cells of a column:
 * - `required`: trimmed text. We reject the whole file if a cell is empty, except in blank rows.
 * - `textOrPlaceholder`: trimmed text. Empty cells become the string "undefined", because the servers expect that.
 * - `optional`: trimmed text. Empty cells become empty strings.
 * - `untrimmed`: text, including any surrounding spaces. Empty cells, the number 0 and `false` become empty strings.
 * - `raw`: the stored value. Empty cells are left out of the record.
 */
export type ColumnKind = 'required' | 'textOrPlaceholder' | 'optional' | 'untrimmed' | 'raw';

/**
 * How to clean up the cells of a column:
 * - `code`: trims the text and removes invisible characters.
 * - `amount`: removes thousands separators. The result must be a number.
 * - `phone`: removes separators and the country code. The result must have ten digits, because users log in with it.
 * - a list of words: replaces a word with its match from the list, ignoring case and a plural "s". Other words stay.
 */
type CellFormat = 'code' | 'amount' | 'phone' | readonly string[];

/**
 * Restricts the dates in a column:
 * - `upToToday`: no dates in the future.
 * - `notBefore`: no dates before the one in another column.
 * - `orText`: no restriction. Any other text is allowed too.
 */
type DayRule<R> = 'upToToday' | { notBefore: keyof R & string } | 'orText';

/** Describes how to turn the rows of a sheet into records of type `R`. */
export interface Sheet<R> {
  /** "Sheet1" by default. */
  sheetName?: string;
  /** Rejects the file if another sheet comes first. */
  mustBeFirstSheet?: boolean;
  /** Number of the row with the column headings, starting at 1. Defaults to the first row. */
  headerRow?: number;
  /**
   * The columns to read, keyed by the record's property. Set `column` if the heading in the sheet differs from the key.
   */
  columns: Partial<Record<keyof R & string, ColumnKind | { column: string; kind: ColumnKind }>>;
  /**
   * How to clean up the cells of a column. SIM numbers, ICCIDs, IMEIs and IMSIs don't need a format, because we
   * recognise them by their headings.
   */
  formats?: Partial<Record<keyof R & string, CellFormat>>;
  /** Date columns. We convert their serial numbers to strings such as "2026-03-31". */
  dates?: Partial<Record<keyof R & string, DayRule<R>>>;
  /** Also adds the sheet's other columns to the records, as `raw` values. */
  includeOtherColumns?: boolean;
  /** Extra values to add to every record, such as the ID of the user who uploads the sheet. */
  addedValues?: Partial<R>;
}

/** Thrown when a file can't be used. The message is shown to the user. */
export class SheetError extends Error {
  /**
   * When to alert the user: as soon as we've read the file, or only when they try to send it. The error appears next to
   * the file name either way.
   */
  readonly showWhen: 'immediately' | 'onSend';

  constructor(message: string, { showWhen = 'onSend' }: Partial<Pick<SheetError, 'showWhen'>> = {}) {
    super(message);
    this.showWhen = showWhen;
  }
}

/**
 * Spreadsheets only store 15 digits of a number. In longer ones, such as ICCIDs, the remaining digits have become
 * zeros.
 */
const minInexactNumber = 1e15;

/** Spreadsheet programs may shorten numbers this large to six digits when they save a CSV file, e.g. "3.58899E+14". */
const minShortenedNumber = 1e11;
const shortenedNumberPattern = /^\d([.,]\d+E\+?|E\+)\d{2,3}$/i;

function hasLostDigits(cell: Cell | undefined) {
  if (typeof cell === 'string') return shortenedNumberPattern.test(cell.trim());
  if (typeof cell !== 'number') return false;
  const size = Math.abs(cell);
  const hasOnlySixDigits = Number(cell.toPrecision(6)) === cell;
  return size >= minInexactNumber || (size >= minShortenedNumber && hasOnlySixDigits);
}

/**
 * Marks a cell whose formula failed. Cells that were copied from elsewhere may contain this text or a similar one, such
 * as "#REF!".
 */
export const failedFormula = '#N/A';
const isFailedFormula = (cell: Cell | undefined) =>
  typeof cell === 'string' && /^#(N\/A|NAME\?|[A-Z/0]+!)$/.test(cell.trim());

/** Maximum number of characters that spreadsheet programs allow in a cell. */
const maxTextLength = 32_767;

/**
 * Characters that people and programs put between digits: spaces, quotes, brackets, dashes and invisible characters.
 */
const separators = /[\s'‘’`()\p{Pd}\p{Cf}]/gu;
const invisibleCharacters = /\p{Cf}/gu;

/** Matches headings such as "SIM no" or "IMEI 1", but not "SIM plan" or "IMEI date". */
const deviceOrCardHeading = /(iccid|imei|imsi|^sim)[\s_]*(no|number)?[\s_.]*\d*$/i;

/**
 * Strips the separators from a device or SIM card number. Any other text, such as several numbers in one cell, only
 * loses its invisible characters.
 */
function normalizeDeviceNumber(text: string, heading: string) {
  const digits = text.replace(separators, '');
  // Some ICCIDs end with an F.
  const singleNumber = /iccid/i.test(heading) ? /^\d{10,20}F?$/i : /^\d{10,15}$/;
  return singleNumber.test(digits) ? digits : text.replace(invisibleCharacters, '');
}

/**
 * Strips the separators from a phone number. Also strips India's country code (91) and the leading zero of national
 * numbers if that leaves ten digits.
 */
const normalizePhoneNumber = (cell: Cell) =>
  String(cell)
    .replace(separators, '')
    .replace(/^(\+|00)?(91)?0?(?=\d{10}$)/, '');

function applyFormat(cell: Cell | undefined, format: CellFormat | undefined, heading: string) {
  if (!cell) return cell;
  if (format === 'phone') return normalizePhoneNumber(cell);
  if (typeof cell !== 'string') return cell;
  const visibleText = cell.replace(invisibleCharacters, '').trim();
  if (format === 'code') return visibleText;
  if (format === 'amount') return removeThousandsSeparators(visibleText);
  const allowedWords = format;
  if (allowedWords) return allowedWords.find(word => normalizeWord(word) === normalizeWord(cell)) ?? cell;
  return deviceOrCardHeading.test(heading) ? normalizeDeviceNumber(cell, heading) : cell;
}

interface SheetColumn {
  key: string;
  heading: string;
  kind: ColumnKind;
}

interface LocatedColumn extends SheetColumn {
  format?: CellFormat;
  /** Index in the sheet; -1 if the column is missing. */
  index: number;
}

function checkCell(cell: Cell | undefined, heading: string, rowNumber: number) {
  if (typeof cell === 'string' && cell.length > maxTextLength)
    throw new SheetError(`Row ${rowNumber}: ${heading} is too long`, { showWhen: 'immediately' });
  if (isFailedFormula(cell)) throw new SheetError(`Row ${rowNumber} has no ${heading} because its formula failed`);
  if (hasLostDigits(cell))
    throw new SheetError(
      `Row ${rowNumber}: ${heading} has lost digits. Format the column as text and enter it again.`,
      { showWhen: 'immediately' },
    );
}

/** Checks phone numbers and amounts. Returns what's wrong, or `undefined` if the cell is valid or empty. */
function findFormatError(cell: Cell | undefined, format: CellFormat | undefined) {
  if (!cell) return undefined;
  if (format === 'phone' && !/^\d{10}$/.test(String(cell))) return 'must be a single ten-digit number';
  if (format === 'amount' && Number.isNaN(parseNumber(cell))) return 'must be a number';
  return undefined;
}

/** Sent in place of missing values in `textOrPlaceholder` columns, because the servers expect it. */
const missingValuePlaceholder = 'undefined';

/** Converts a cell as described in `ColumnKind`. Throws a `SheetError` if the cell is invalid. */
function toRecordValue(cell: Cell | undefined, { heading, kind, format }: LocatedColumn, rowNumber: number) {
  checkCell(cell, heading, rowNumber);
  const value = applyFormat(cell, format, heading);
  const formatError = findFormatError(value, format);
  if (formatError)
    throw new SheetError(`Row ${rowNumber}: ${heading} ${formatError}, not “${cell}”`, {
      showWhen: 'immediately',
    });

  if (kind === 'raw') return value ?? undefined;
  // The number 0 and `false` count as empty in these columns.
  if (kind === 'untrimmed') return value ? String(value) : '';
  const trimmedText = String(value ?? '').trim();
  if (trimmedText) return trimmedText;
  if (kind === 'required') throw new SheetError(`Row ${rowNumber} has no ${heading}. Please complete or delete it.`);
  return kind === 'textOrPlaceholder' ? missingValuePlaceholder : '';
}

/**
 * Converts a date's serial number to a string such as "2026-03-31". Trims any other text, and returns `undefined` for
 * empty cells.
 */
function toIsoDay(value: Cell | undefined) {
  const text = String(value ?? '').trim();
  const isSerialNumber = /^\d{5}(\.\d+)?$/.test(text);
  return (isSerialNumber ? serialToIsoDate(text) : text) || undefined;
}

function findDayError<R>(record: Record<string, unknown>, dayRules: NonNullable<Sheet<R>['dates']>) {
  for (const [key, rule] of Object.entries<DayRule<R> | undefined>(dayRules)) {
    const day = record[key] as string | undefined;
    if (!day || rule === 'orText') continue;
    const isValidDay = toIsoDate(parseDay(day)) === day;
    if (!isValidDay) return `${key} is not a valid date. Enter a date, or text such as 2026-03-31.`;
    if (rule === 'upToToday' && day > toIsoDate()) return `${key} is in the future`;
    if (typeof rule === 'object' && day < String(record[rule.notBefore] ?? ''))
      return `${key} is before ${rule.notBefore}`;
  }
  return undefined;
}

export const toColumnList = <R>(columns: Sheet<R>['columns']): SheetColumn[] =>
  Object.entries<ColumnKind | { column: string; kind: ColumnKind }>(columns as never).map(([key, column]) =>
    typeof column === 'string'
      ? { key, heading: key, kind: column }
      : { key, heading: column.column, kind: column.kind },
  );

/**
 * Matches line breaks that a spreadsheet program has stored with a carriage return, which may be written as "_x000D_".
 */
const storedLineBreak = /(_x000D_|\r)\n?/g;

const readHeading = (cell: Cell | undefined) =>
  isFailedFormula(cell)
    ? ''
    : String(cell ?? '')
        .replace(storedLineBreak, '\n')
        .replace(invisibleCharacters, '');

/** Normalizes a word so that comparisons ignore case, spaces, hyphens, underscores and a plural "s". */
const normalizeWord = (word: string) => normalizeName(word).replace(/S$/, '');

const isFilled = (cell?: Cell) => !!String(cell ?? '').trim();
const isNumber = (cell?: Cell) => /^\W*\d/.test(String(cell ?? ''));

/** Whether a text contains no words other than "total", "grand total" and "Rs". */
const hasOnlyTotalWords = (text: string) => !/\p{L}/u.test(text.replace(/(grand\s*)?total|\brs\b/gi, ''));

/**
 * Whether a row looks like a total below the table, such as "Total: 45". Real records may contain the word "total" too,
 * for example in a name. That's why we only count a row as a total if it has no other words, or if it lacks a value or
 * number that the first record has.
 */
function looksLikeTotal(row: readonly Cell[], firstRow: readonly Cell[]) {
  const text = row.join(' ');
  if (!/total/i.test(text)) return false;
  const lacksValue = firstRow.some((cell, i) => isFilled(cell) && !isFilled(row[i]));
  const lacksNumber = firstRow.some((cell, i) => isNumber(cell) && !isNumber(row[i]));
  return hasOnlyTotalWords(text) || lacksValue || lacksNumber;
}

function checkHeading(headings: string[], { heading, kind }: SheetColumn, headerRow: number) {
  if (headings.includes(heading)) return;
  const similarHeading = headings.find(name => normalizeName(name) === normalizeName(heading));
  if (similarHeading)
    throw new SheetError(`Row ${headerRow} has the column “${similarHeading}”. It must be named ${heading}.`);
  if (kind === 'required') throw new SheetError(`Row ${headerRow} has no column ${heading}`);
}

/**
 * Returns the number of rows to read. People often fill formulas down past the last record, where they fail, so we
 * ignore rows at the end that contain only failed cells. If the sheet has a single column, we read all rows, because
 * any failed cell could be a record.
 */
function findTableEnd(cells: readonly Cell[][], headings: string[]) {
  const hasSingleColumn = headings.filter(Boolean).length <= 1;
  if (hasSingleColumn) return cells.length;
  return cells.findLastIndex(row => row?.some(cell => isFilled(cell) && !isFailedFormula(cell))) + 1;
}

/**
 * Converts the rows below the headings to records, skipping blank rows. Also returns the row number of each record, and
 * of the last one that looks like a total. Throws a `SheetError` if a required column or value is missing, or if a
 * heading or value is invalid.
 */
export function parseRecords<R>(
  cells: readonly Cell[][],
  { headerRow = 1, columns, formats = {}, dates = {}, includeOtherColumns, addedValues }: Sheet<R>,
) {
  const headings = [...(cells[headerRow - 1] ?? [])].map(readHeading);
  const describedColumns = toColumnList(columns);
  for (const column of describedColumns) checkHeading(headings, column, headerRow);

  const formatsByKey: Partial<Record<string, CellFormat>> = formats;
  const locateColumn = (column: SheetColumn): LocatedColumn => ({
    ...column,
    format: formatsByKey[column.key],
    index: headings.indexOf(column.heading),
  });
  const isOtherColumn = (heading: string) => !!heading && !describedColumns.some(column => column.heading === heading);
  const otherHeadings = includeOtherColumns ? headings.filter(isOtherColumn) : [];
  const locatedColumns = [
    ...describedColumns.map(locateColumn),
    ...otherHeadings.map(heading => locateColumn({ key: heading, heading, kind: 'raw' })),
  ];
  const describedIndexes = new Set(describedColumns.map(column => locateColumn(column).index));
  const hasRequiredColumn = describedColumns.some(({ kind }) => kind === 'required');

  const records: R[] = [];
  const rowNumbers: number[] = [];
  let firstRow: readonly Cell[] | undefined;
  let totalRowNumber: number | undefined;
  const areAllColumnsMissing = locatedColumns.every(({ index }) => index < 0);
  if (areAllColumnsMissing) return { records, rowNumbers };

  cells.slice(0, findTableEnd(cells, headings)).forEach((allCells, rowIndex) => {
    if (rowIndex < headerRow) return;
    const rowNumber = rowIndex + 1;
    // Ignore failed formulas in columns that aren't listed in `columns`.
    const row = allCells.map((cell, i) => (isFailedFormula(cell) && !describedIndexes.has(i) ? null : cell));
    // If no column is required, only check the columns that we read. That way, a row with just a serial number or a sum
    // in some other column counts as blank.
    const relevantCells = hasRequiredColumn ? row : locatedColumns.map(({ index }) => row[index]);
    if (!relevantCells.some(isFilled)) return;

    const entries = locatedColumns.map(column => {
      const value = toRecordValue(row[column.index], column, rowNumber);
      return [column.key, column.key in dates ? toIsoDay(value) : value];
    });
    const record = Object.fromEntries(entries.filter(([, value]) => value !== undefined));
    const dayError = findDayError(record, dates);
    if (dayError) throw new SheetError(`Row ${rowNumber}: ${dayError}`, { showWhen: 'immediately' });
    records.push({ ...record, ...addedValues });
    rowNumbers.push(rowNumber);
    firstRow ??= row;
    if (looksLikeTotal(row, firstRow)) totalRowNumber = rowNumber;
  });
  return { records, rowNumbers, totalRowNumber };
}
