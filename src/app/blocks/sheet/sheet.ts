import { parseDay, serialToIsoDate, toIsoDate } from '@app/services/dates';
import { parseNumber, removeThousandsSeparators } from '@app/services/numbers';
import { normalizeName } from '@app/services/normalize-name';

/**
 * The stored value of a cell, without its display format: a date is the serial number of its day. Empty cells are null.
 */
export type Cell = string | number | boolean | null;

/**
 * How the cells of a column are converted:
 * - `required`: trimmed text. An empty cell refuses the whole file.
 * - `textOrPlaceholder`: trimmed text. An empty cell becomes the text "undefined", which the servers expect then.
 * - `optional`: trimmed text. An empty cell becomes an empty text.
 * - `untrimmed`: text with its blanks. An empty cell, zero and `false` become an empty text.
 * - `raw`: the stored value. An empty cell is left out of the record.
 */
export type ColumnKind = 'required' | 'textOrPlaceholder' | 'optional' | 'untrimmed' | 'raw';

/**
 * How the text of a cell is corrected:
 * - `code`: without blanks and invisible characters around it.
 * - `amount`: a number without thousands separators.
 * - `phone`: ten digits, because users log in with them.
 * - a list of words: the word of the list, if the cell has it in another case or in the plural.
 */
type CellFormat = 'code' | 'amount' | 'phone' | readonly string[];

/**
 * `upToToday`: not in the future. `notBefore`: not before the day in another column. `orText`: any text is allowed too.
 */
type DayRule<R> = 'upToToday' | { notBefore: keyof R & string } | 'orText';

/** Describes a sheet whose rows become records of type `R`. */
export interface Sheet<R> {
  /** "Sheet1" by default. */
  sheetName?: string;
  /** Refuses files in which another sheet comes first. */
  mustBeFirstSheet?: boolean;
  /** Number of the row with the headings, counted from 1. By default the first row. */
  headerRow?: number;
  /**
   * The columns that are read. Each key is a property of the records. `column` is the heading in the sheet, if it is
   * different from the key.
   */
  columns: Partial<Record<keyof R & string, ColumnKind | { column: string; kind: ColumnKind }>>;
  /** Formats of columns. Numbers of SIM cards and devices don't need one: they are recognised by their headings. */
  formats?: Partial<Record<keyof R & string, CellFormat>>;
  /** Columns with days, which become texts like "2026-03-31". */
  dates?: Partial<Record<keyof R & string, DayRule<R>>>;
  /** Adds the other columns of the sheet to the records, with their stored values. */
  includeOtherColumns?: boolean;
  /** Values that the sheet doesn't contain, such as the user who uploads it. They are added to every record. */
  addedValues?: Partial<R>;
}

/** Thrown when a file can't be used. The message is shown to the user. */
export class SheetError extends Error {
  /** Whether a dialog shows the message as soon as the file was read, or when the user tries to send it. */
  readonly showWhen: 'immediately' | 'onSend';

  constructor(message: string, { showWhen = 'onSend' }: Partial<Pick<SheetError, 'showWhen'>> = {}) {
    super(message);
    this.showWhen = showWhen;
  }
}

/**
 * Spreadsheets store fifteen digits of a number. The last digits of a longer one, such as an ICCID, have become zeros.
 */
const minInexactNumber = 1e15;

/** CSV files keep only six digits of numbers from this size on, for example "3.58899E+14". */
const minShortenedNumber = 1e11;
const shortenedNumberPattern = /^\d([.,]\d+E\+?|E\+)\d{2,3}$/i;

function hasLostDigits(cell: Cell | undefined) {
  if (typeof cell === 'string') return shortenedNumberPattern.test(cell.trim());
  if (typeof cell !== 'number') return false;
  const size = Math.abs(cell);
  const hasOnlySixDigits = Number(cell.toPrecision(6)) === cell;
  return size >= minInexactNumber || (size >= minShortenedNumber && hasOnlySixDigits);
}

/** Marks a cell whose formula has failed. Copied cells may contain this and similar texts, too. */
export const failedFormula = '#N/A';
const isFailedFormula = (cell: Cell | undefined) =>
  typeof cell === 'string' && /^#(N\/A|NAME\?|[A-Z/0]+!)$/.test(cell.trim());

/** Spreadsheet programs don't allow longer texts in a cell. */
const maxTextLength = 32_767;

/** Characters that users and programs put between digits: blanks, quotes, brackets, dashes and invisible characters. */
const separators = /[\s'‘’`()\p{Pd}\p{Cf}]/gu;
const invisibleCharacters = /\p{Cf}/gu;

/** Matches headings such as "SIM no" or "IMEI 1", but not "SIM plan" or "IMEI date". */
const deviceOrCardHeading = /(iccid|imei|imsi|^sim)[\s_]*(no|number)?[\s_.]*\d*$/i;

/**
 * Removes the separators from the number of a device or SIM card. If the cell contains several numbers, they stay
 * apart.
 */
function normalizeDeviceNumber(text: string, heading: string) {
  const digits = text.replace(separators, '');
  // Some ICCIDs end with an F.
  const singleNumber = /iccid/i.test(heading) ? /^\d{10,20}F?$/i : /^\d{10,15}$/;
  return singleNumber.test(digits) ? digits : text.replace(invisibleCharacters, '');
}

/** Removes separators, the country code of India (91), and the leading zero of national numbers. */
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

/** Returns why a cell doesn't match its format, or `undefined` if it does. */
function findFormatError(cell: Cell | undefined, format: CellFormat | undefined) {
  if (!cell) return undefined;
  if (format === 'phone' && !/^\d{10}$/.test(String(cell))) return 'must be a single ten-digit number';
  if (format === 'amount' && Number.isNaN(parseNumber(cell))) return 'must be a number';
  return undefined;
}

/** The servers expect this text for a missing value in a column of the kind `textOrPlaceholder`. */
const missingValuePlaceholder = 'undefined';

/** Converts a cell to the value for the record, as described at `ColumnKind`. */
function toRecordValue(cell: Cell | undefined, { heading, kind, format }: LocatedColumn, rowNumber: number) {
  checkCell(cell, heading, rowNumber);
  const value = applyFormat(cell, format, heading);
  const formatError = findFormatError(value, format);
  if (formatError)
    throw new SheetError(`Row ${rowNumber}: ${heading} ${formatError}, not “${cell}”`, {
      showWhen: 'immediately',
    });

  if (kind === 'raw') return value ?? undefined;
  // Zero and `false` count as empty in these columns.
  if (kind === 'untrimmed') return value ? String(value) : '';
  const trimmedText = String(value ?? '').trim();
  if (trimmedText) return trimmedText;
  if (kind === 'required') throw new SheetError(`Row ${rowNumber} has no ${heading}. Please complete or delete it.`);
  return kind === 'textOrPlaceholder' ? missingValuePlaceholder : '';
}

/** Converts the serial number of a day to a text like "2026-03-31". Other texts stay. */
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

/** The ways in which spreadsheet programs store a line break. */
const storedLineBreak = /(_x000D_|\r)\n?/g;

const readHeading = (cell: Cell | undefined) =>
  isFailedFormula(cell)
    ? ''
    : String(cell ?? '')
        .replace(storedLineBreak, '\n')
        .replace(invisibleCharacters, '');

/** Normalizes a word, so that comparisons ignore case, punctuation and a plural "s". */
const normalizeWord = (word: string) => normalizeName(word).replace(/S$/, '');

const isFilled = (cell?: Cell) => !!String(cell ?? '').trim();
const isNumber = (cell?: Cell) => /^\W*\d/.test(String(cell ?? ''));

/** Whether a text contains no words except "total", "grand total" and "Rs". */
const hasOnlyTotalWords = (text: string) => !/\p{L}/u.test(text.replace(/(grand\s*)?total|\brs\b/gi, ''));

/**
 * Whether a row looks like a total beneath the table, such as "Total: 45". A row that contains the word "total" only
 * counts if it has no other words, or if it lacks a value or a number that the first record has.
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
 * Returns the number of rows to read. Formulas are often filled down beyond the last record, where they fail, so rows
 * at the end that contain only failed cells are left out. If the sheet has a single column, all rows are read, because
 * each failed cell may stand for a record.
 */
function findTableEnd(cells: readonly Cell[][], headings: string[]) {
  const hasSingleColumn = headings.filter(Boolean).length <= 1;
  if (hasSingleColumn) return cells.length;
  return cells.findLastIndex(row => row?.some(cell => isFilled(cell) && !isFailedFormula(cell))) + 1;
}

/**
 * Converts the rows beneath the headings to records, and skips blank rows. Also returns the row number of each record,
 * and of the last row that looks like a total. Throws a `SheetError` if a column or value is missing or wrong.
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
    // Failed formulas don't matter in columns that are not needed.
    const row = allCells.map((cell, i) => (isFailedFormula(cell) && !describedIndexes.has(i) ? null : cell));
    // If no column is required, a row with only a serial number or a sum in another column counts as blank.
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
