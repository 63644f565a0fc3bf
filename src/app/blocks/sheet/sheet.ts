import { parseDay, isoDateFromSerial, isoDate } from '@app/services/dates';
import { parseNumber, removeThousandsSeparators } from '@app/services/numbers';
import { normalizeName } from '@app/services/normalize-name';

/** What a cell holds, without its display format: a date is the serial number of its day. Empty cells are null. */
export type Cell = string | number | boolean | null;

/**
 * Required: text, and one empty cell refuses the whole file. Loose: text, an empty cell becomes "undefined", which
 * the servers know. Optional: text, also for an empty cell. Typed: the same with its blanks, where zero and false are
 * empty too. As read: what the cell holds, no key for an empty one.
 */
export type ColumnKind = 'required' | 'loose' | 'optional' | 'typed' | 'asRead';

/**
 * Code: nothing stands around it, not even a blank. Amount: a number, whose commas go. Phone: ten digits, by which
 * people log in. Words: those of this list, also where a cell has them in other letters or in the plural.
 */
type Content = 'code' | 'amount' | 'phone' | readonly string[];

/** A day has come, or does not lie before another one; or any other text will do as well. */
type DayRule<R> = 'upToToday' | { notBefore: keyof R & string } | 'orText';

/** The records that a spreadsheet gives. A column that the record does not have does not compile. */
export interface Sheet<R> {
  /** "Sheet1" unless named. */
  sheetName?: string;
  /** The sheet must be the file's first one. This is said when it is not. */
  notFirstSheetMessage?: string;
  /** The row that names the columns, counted from 1. */
  headerRow?: number;
  /** By the record's keys, which are the columns' names too unless a column is named. */
  columns: Partial<Record<keyof R & string, ColumnKind | { column: string; kind: ColumnKind }>>;
  /** What stands in a column besides plain text. The numbers of cards and devices are known by their columns' names. */
  formats?: Partial<Record<keyof R & string, Content>>;
  /** These hold days, as dates or as the servers write them. */
  dates?: Partial<Record<keyof R & string, DayRule<R>>>;
  /** Sends the sheet's other columns along as read. */
  includeOtherColumns?: boolean;
  /** Goes into every record. */
  addedValues?: Partial<R>;
}

/** Why a file gives no records. */
export class SheetError extends Error {
  /** Whether the user is told at once, not only on trying to send. */
  constructor(
    message: string,
    readonly urgent = false,
  ) {
    super(message);
  }
}

/** Number cells keep fifteen digits; the last ones of a longer ICCID have become zeros. */
const exactBelow = 1e15;

/** Of a number from here on, a text file (CSV) keeps six digits, as in "3.58899E+14". */
const shortenedFrom = 1e11;
const shortened = /^\d([.,]\d+E\+?|E\+)\d{2,3}$/i;

const hasLostDigits = (cell: Cell | undefined) =>
  typeof cell === 'number'
    ? Math.abs(cell) >= exactBelow || (Math.abs(cell) >= shortenedFrom && Number(cell.toPrecision(6)) === cell)
    : typeof cell === 'string' && shortened.test(cell.trim());

/** What a cell holds whose formula has failed. Other formulas give this and its like as texts. */
export const failedFormula = '#N/A';
const isFailed = (cell: Cell | undefined) => typeof cell === 'string' && /^#(N\/A|NAME\?|[A-Z/0]+!)$/.test(cell.trim());

/** A spreadsheet program lets nobody enter more. */
const longestText = 32_767;

/** What people and programs put around and between digits, also where nobody sees it. */
const marks = /[\s'‘’`()\p{Pd}\p{Cf}]/gu;
const unseen = /\p{Cf}/gu;

/** Not "SIM plan" or "IMEI date". */
const cardOrDevice = /(iccid|imei|imsi|^sim)[\s_]*(no|number)?[\s_.]*\d*$/i;

/** Two numbers in one cell stay two. Some ICCIDs end in an F. */
function bareNumber(text: string, column: string) {
  const bare = text.replace(marks, '');
  const isOne = /iccid/i.test(column) ? /^\d{10,20}F?$/i : /^\d{10,15}$/;
  return isOne.test(bare) ? bare : text.replace(unseen, '');
}

function tidied(cell: Cell | undefined, content: Content | undefined, column: string) {
  if (!cell) return cell;
  if (content === 'phone')
    return String(cell)
      .replace(marks, '')
      .replace(/^(\+|00)?(91)?0?(?=\d{10}$)/, '');
  if (typeof cell !== 'string') return cell;
  if (content === 'code') return cell.replace(unseen, '').trim();
  if (content === 'amount') return removeThousandsSeparators(cell.replace(unseen, '').trim());
  if (content) return content.find(word => sameWord(word) === sameWord(cell)) ?? cell;
  return cardOrDevice.test(column) ? bareNumber(cell, column) : cell;
}

interface WantedColumn {
  column: string;
  kind: ColumnKind;
  content?: Content;
}

function convert(given: Cell | undefined, { column, kind, content }: WantedColumn, row: number) {
  if (typeof given === 'string' && given.length > longestText)
    throw new SheetError(`Row ${row}: ${column} is too long`, true);
  if (isFailed(given)) throw new SheetError(`Row ${row} has no ${column} because its formula failed`);
  if (hasLostDigits(given))
    throw new SheetError(`Row ${row}: ${column} has lost digits. Format the column as text and enter it again.`, true);
  const tidy = tidied(given, content, column);
  const wrong =
    (content === 'phone' && !/^\d{10}$/.test(String(tidy)) && 'a single ten-digit number') ||
    (content === 'amount' && Number.isNaN(parseNumber(tidy)) && 'a number');
  if (tidy && wrong) throw new SheetError(`Row ${row}: ${column} must be ${wrong}, not “${given}”`, true);
  const isTrimmed = kind !== 'asRead' && kind !== 'typed';
  const cell = typeof tidy === 'string' && isTrimmed ? tidy.trim() || null : tidy;
  if (kind === 'typed' && !cell) return '';
  if (cell !== null && cell !== undefined) return kind === 'asRead' ? cell : String(cell);
  if (kind === 'required') throw new SheetError(`Row ${row} has no ${column}. Please complete or delete it.`);
  return { loose: 'undefined', optional: '', typed: '', asRead: undefined }[kind];
}

function dayOf(value: Cell | undefined) {
  const text = String(value ?? '').trim();
  const day = /^\d{5}(\.\d+)?$/.test(text) ? isoDateFromSerial(text) : text;
  return day || undefined;
}

function dayProblem<R>(record: Record<string, unknown>, days: NonNullable<Sheet<R>['dates']>) {
  for (const [key, rule] of Object.entries<DayRule<R> | undefined>(days)) {
    const day = record[key] as string | undefined;
    if (!day || rule === 'orText') continue;
    if (isoDate(parseDay(day)) !== day) return `${key} is not a valid date. Enter a date, or text such as 2026-03-31.`;
    if (rule === 'upToToday' && day > isoDate()) return `${key} is in the future`;
    if (typeof rule === 'object' && day < String(record[rule.notBefore] ?? ''))
      return `${key} is before ${rule.notBefore}`;
  }
  return undefined;
}

/** The columns to look for, each with the key that its values get. */
export const wantedColumns = <R>(columns: Sheet<R>['columns']) =>
  Object.entries<ColumnKind | { column: string; kind: ColumnKind }>(columns as never).map(([key, column]) => ({
    key,
    ...(typeof column === 'string' ? { column: key, kind: column } : column),
  }));

/** A line break in a heading is stored in one of several ways. */
const storedBreak = /(_x000D_|\r)\n?/g;

const sameWord = (word: string) => normalizeName(word).replace(/S$/, '');

const isFilled = (cell?: Cell) => !!String(cell ?? '').trim();
const isNumber = (cell?: Cell) => /^\W*\d/.test(String(cell ?? ''));

/** "Total" or "Grand total" with numbers, be they sums of money. */
const namesOnlyTotal = (text: string) => !/\p{L}/u.test(text.replace(/(grand\s*)?total|\brs\b/gi, ''));

/**
 * Beneath a table often stand sums, as in "Total: 45". They lack what the first record has in a column, or its number; or
 * they fill all columns, and name nothing else.
 */
const maybeTotal = (row: readonly Cell[], first: readonly Cell[]) =>
  /total/i.test(row.join(' ')) &&
  (namesOnlyTotal(row.join(' ')) ||
    first.some((cell, at) => [isFilled, isNumber].some(has => has(cell) && !has(row[at]))));

function checkName(names: string[], column: string, kind: ColumnKind, row: number) {
  if (names.includes(column)) return;
  const meant = names.find(name => normalizeName(name) === normalizeName(column));
  if (meant) throw new SheetError(`Row ${row} has the column “${meant}”. It must be named ${column}.`);
  if (kind === 'required') throw new SheetError(`Row ${row} has no column ${column}`);
}

/**
 * One record for each row beneath the header that is not blank, in the order of the sheet, and the rows' numbers; none
 * without any column. Tells the last row that may be a total.
 */
export function recordsOf<R>(
  cells: readonly Cell[][],
  { headerRow = 1, columns, formats = {}, dates = {}, includeOtherColumns, addedValues }: Sheet<R>,
) {
  const header = [...(cells[headerRow - 1] ?? [])];
  const names = header.map(name =>
    isFailed(name)
      ? ''
      : String(name ?? '')
          .replace(storedBreak, '\n')
          .replace(unseen, ''),
  );
  const wanted = wantedColumns(columns);
  for (const { column, kind } of wanted) checkName(names, column, kind, headerRow);
  const others = names.filter(name => includeOtherColumns && name && !wanted.some(({ column }) => column === name));
  const contents: Partial<Record<string, Content>> = formats;
  const picked = [...wanted, ...others.map(name => ({ key: name, column: name, kind: 'asRead' as const }))].map(
    column => ({ ...column, content: contents[column.key], at: names.indexOf(column.column) }),
  );
  const mustHold = wanted.some(({ kind }) => kind === 'required');
  const wantedAt = new Set(picked.slice(0, wanted.length).map(({ at }) => at));

  // Look-up formulas are often filled down beyond the last row. In a list of one column each may stand for a record.
  const end =
    names.filter(Boolean).length > 1
      ? cells.findLastIndex(row => row?.some(cell => isFilled(cell) && !isFailed(cell))) + 1
      : cells.length;

  const records: R[] = [];
  const rows: number[] = [];
  let first: readonly Cell[] | undefined;
  let total: number | undefined;
  if (picked.every(({ at }) => at < 0)) return { records, rows };
  cells.slice(0, end).forEach((given, index) => {
    if (index < headerRow) return;
    // Formulas may fail where nobody needs them, also beneath the table.
    const row = given.map((cell, at) => (isFailed(cell) && !wantedAt.has(at) ? null : cell));
    // Where nothing is required, a running number or a sum in a column that nobody reads is no record.
    const held = mustHold ? row : picked.map(({ at }) => row[at]);
    if (!held.some(isFilled)) return;
    const number = index + 1;
    const entries = picked.map(({ key, at, ...column }) => {
      const value = convert(row[at], column, number);
      return [key, key in dates ? dayOf(value) : value];
    });
    const record = Object.fromEntries(entries.filter(([, value]) => value !== undefined));
    const problem = dayProblem(record, dates);
    if (problem) throw new SheetError(`Row ${number}: ${problem}`, true);
    records.push({ ...record, ...addedValues });
    rows.push(number);
    if (maybeTotal(row, (first ??= row))) total = number;
  });
  return { records, rows, total };
}
