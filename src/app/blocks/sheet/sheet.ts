import { dayFrom, dayText } from '@app/services/dates';

/** What a cell holds, without its display format: a date is the serial number of its day. Empty cells are null. */
export type Cell = string | number | boolean | null;

/**
 * Required: text, and one empty cell refuses the whole file. Loose: text, an empty cell becomes "undefined", which
 * the servers know. Optional: text, also for an empty cell. Typed: the same with its blanks, where zero and false are
 * empty too. As read: what the cell holds, no key for an empty one.
 */
export type ColumnKind = 'required' | 'loose' | 'optional' | 'typed' | 'asRead';

/** A day has come, or does not lie before another one; or any other text will do as well. */
type DayRule<R> = 'upToToday' | { notBefore: keyof R & string } | 'orText';

/** The records that a spreadsheet gives. A column that the record does not have does not compile. */
export interface Sheet<R> {
  /** "Sheet1" unless named. */
  sheet?: string;
  /** The sheet must be the file's first one. This is said when it is not. */
  first?: string;
  /** The row that names the columns, counted from 1. */
  headerRow?: number;
  /** By the record's keys, which are the columns' names too unless a column is named. */
  columns: Partial<Record<keyof R & string, ColumnKind | { column: string; kind: ColumnKind }>>;
  /** These hold days, as dates or as the servers write them. */
  days?: Partial<Record<keyof R & string, DayRule<R>>>;
  /** Sends the sheet's other columns along as read. */
  wholeRow?: boolean;
  /** Goes into every record. */
  added?: Partial<R>;
}

/** Why a file gives no records. */
export class SheetProblem extends Error {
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

const failedFormula = /^#(N\/A|(REF|VALUE|DIV\/0|NUM|NULL)!|NAME\?)$/;
const isFilled = (cell: Cell | undefined) =>
  cell !== null && cell !== undefined && !(typeof cell === 'string' && failedFormula.test(cell));

/** A spreadsheet program lets nobody enter more. */
const longestText = 32_767;

function convert(given: Cell | undefined, kind: ColumnKind, column: string, row: number) {
  if (typeof given === 'string' && given.length > longestText)
    throw new SheetProblem(`Row ${row}: ${column} is longer than a cell can be`, true);
  const isTrimmed = kind !== 'asRead' && kind !== 'typed';
  const cell = typeof given === 'string' && isTrimmed ? given.trim() || null : given;
  if (typeof cell === 'number' && Math.abs(cell) >= exactBelow)
    throw new SheetProblem(
      `Row ${row}: ${column} has lost digits. Format the column as text and enter it again.`,
      true,
    );
  if (kind === 'typed' && !cell) return '';
  if (isFilled(cell)) return kind === 'asRead' ? cell : String(cell);
  if (kind === 'required') throw new SheetProblem(`Row ${row} has no ${column}`);
  return { loose: 'undefined', optional: '', typed: '', asRead: undefined }[kind];
}

/** A date is stored as the number of its day, counted from the end of 1899. */
function dayOf(value: Cell | undefined) {
  const text = String(value ?? '').trim();
  const day = /^\d{5}(\.\d+)?$/.test(text) ? dayText(new Date(1899, 11, 30 + Math.floor(Number(text)))) : text;
  return day || undefined;
}

function dayProblem<R>(record: Record<string, unknown>, days: NonNullable<Sheet<R>['days']>) {
  for (const [key, rule] of Object.entries<DayRule<R> | undefined>(days)) {
    const day = record[key] as string | undefined;
    if (!day || rule === 'orText') continue;
    if (dayText(dayFrom(day)) !== day) return `${key} is no day. Enter a date, or text like 2026-03-31.`;
    if (rule === 'upToToday' && day > dayText()) return `${key} is yet to come`;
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

const alike = (name: string) => name.replace(/[\s_]/g, '').toLowerCase();

function checkName(names: string[], column: string, kind: ColumnKind, row: number) {
  if (names.includes(column)) return;
  const meant = names.find(name => alike(name) === alike(column));
  if (meant) throw new SheetProblem(`Row ${row} has the column “${meant}”. It must be named ${column}.`);
  if (kind === 'required') throw new SheetProblem(`Row ${row} has no column ${column}`);
}

/** One record for each row beneath the header that is not blank, in the order of the sheet; none without any column. */
export function recordsOf<R>(
  cells: readonly Cell[][],
  { headerRow = 1, columns, days = {}, wholeRow, added }: Sheet<R>,
): R[] {
  const names = (cells[headerRow - 1] ?? []).map(name => String(name ?? '').replace(storedBreak, '\n'));
  const wanted = wantedColumns(columns);
  for (const { column, kind } of wanted) checkName(names, column, kind, headerRow);
  const others = names.filter(name => wholeRow && name && !wanted.some(({ column }) => column === name));
  const picked = [...wanted, ...others.map(name => ({ key: name, column: name, kind: 'asRead' as const }))].map(
    column => ({ ...column, at: names.indexOf(column.column) }),
  );

  if (picked.every(({ at }) => at < 0)) return [];
  return cells.flatMap((row, index) => {
    if (index < headerRow || row.every(cell => cell === null)) return [];
    const entries = picked.map(({ key, column, kind, at }) => {
      const value = convert(row[at], kind, column, index + 1);
      return [key, key in days ? dayOf(value) : value];
    });
    const record = Object.fromEntries(entries.filter(([, value]) => value !== undefined));
    const problem = dayProblem(record, days);
    if (problem) throw new SheetProblem(`Row ${index + 1}: ${problem}`, true);
    return [{ ...record, ...added }];
  });
}
