import { isTimestamp, formatDay, toSortableDate } from '@app/services/dates';
import { hasValue } from '@app/services/missing-values';
import { parseNumber } from '@app/services/numbers';
import type { Question } from '../questions';

/** A column that shows a field of the records. */
export interface FieldColumn<T> {
  field: keyof T & string;
  title: string;
  /** Breaks a long title into several lines, so that the column can be narrower. */
  wrapTitle?: boolean;
  /** Shown in brackets after the title, but not in files and printouts. */
  unit?: string;
  /** Colour of the heading, if it has a meaning, such as that of a status. */
  colour?: string;
  /** Centres heading and cells. */
  centred?: boolean;
  /** Minimum width in pixels. By default, the widest text determines it. */
  width?: number;
  /** Gives the column all remaining space. For live lists, whose texts are not measured. */
  fillsSpace?: boolean;
  /** Heading above this column and its neighbours with the same group. */
  group?: string;
  /**
   * Numbers, amounts and dates are sorted by their value and aligned to the right. An `amount` has two decimals, or
   * three in some currencies. A `day` is a date without a time, even if the server sends one.
   */
  kind?: 'number' | 'amount' | 'date' | 'day';
  /** Whether this column identifies the rows. It stays visible on phones. By default, the first column does. */
  rowHeader?: boolean;
  /**
   * Returns the text of a cell, for example a masked number. The grid caches the texts, so they must depend only on the
   * row, and rows must not be mutated. Live lists have no cache.
   */
  text?: (row: T) => string;
  /** Text of empty cells in this column. By default that of the grid. */
  emptyText?: string | ((row: T) => string);
  cellColours?: (row: T) => CellColours | undefined;
  /** Returns the URL of a picture before the text. */
  picture?: (row: T) => string;
  /** Returns badges and pictures that replace the text. The text is still used for filters, sorting and files. */
  parts?: (row: T) => readonly CellPart[];
  /** Returns what the column is sorted by, if not by its text. */
  sortValue?: (row: T) => string | number;
  /** Runs when the user clicks a cell. The click also selects the row. */
  onClick?: (row: T) => void;
  /** Shows long texts completely, on several lines. */
  multiline?: boolean;
}

/** How an action changes its rows. Such actions get up-to-date rows, because other users may have changed them. */
export interface Change {
  /** Reloads an outdated list before the action. The other two options include this one. */
  refreshRowsFirst?: boolean;
  /**
   * For payments and decisions: cancels the action if another user has changed anything in the rows, including fields
   * without a column. The rows must not contain values that change by themselves, such as an odometer reading.
   */
  cancelIfRowsChanged?: boolean;
  /** Shows the button as destructive, and asks for confirmation even without `confirmation`. */
  isDestructive?: boolean;
}

/**
 * The handler of an action, under the key `Name`. It receives one row or several. With `cancelIfRowsChanged`, it must
 * return a promise, because the rows are only checked before requests that are sent while this promise is pending.
 */
export type RowHandler<Name extends string, Rows> =
  | ({ cancelIfRowsChanged: true } & Record<Name, (rows: Rows) => Promise<unknown>>)
  | ({ cancelIfRowsChanged?: false } & Record<Name, (rows: Rows) => unknown>);

export const changesData = ({ refreshRowsFirst, cancelIfRowsChanged, isDestructive }: Change) =>
  !!(refreshRowsFirst || cancelIfRowsChanged || isDestructive);

/**
 * Whether an action has to wait until its list is up to date. If the reload failed, actions that change nothing can
 * run.
 */
export const mustWaitForRefresh = (action: Change, isStale = false, hasFailed = false) =>
  isStale && (changesData(action) || !hasFailed);

/** A column with a button in each row. While a promise of `onClick` is pending, further clicks are ignored. */
export type ButtonColumn<T> = ButtonColumnOptions<T> & RowHandler<'onClick', T>;

interface ButtonColumnOptions<T> extends Change {
  /** Label of the button. */
  button: string;
  title?: string;
  /** Field that files contain instead of the button. */
  exportField?: keyof T & string;
  confirmation?: Question | ((row: T) => Question);
  /** Returns why the action is not possible for a row. The user reads it instead of the question. */
  findRowError?: (row: T) => string | undefined;
}

/** A part of a cell. Two parts are side by side, unless one has `isFullWidth`. */
export interface CellPart {
  text?: string | null;
  /** URL of a small picture before the text. */
  picture?: string;
  /** Shown in a badge behind the text. */
  badge?: number | string;
  /** Gives the part a line of its own. */
  isFullWidth?: boolean;
}

export interface CellColours {
  background: string;
  ink: string;
}

export type Column<T> = FieldColumn<T> | ButtonColumn<T>;

/** Lists up to this length have no filters and no search, because the user can see all rows at once. */
export const shortListLength = 10;

/** The text of empty cells, and values that count as empty too. */
export interface EmptyCells {
  text: string;
  alsoEmpty?: readonly unknown[];
}

/**
 * The default for lists. A single comma counts as empty, because servers send it if both parts of an address or number
 * are missing.
 */
export const dashes: EmptyCells = { text: '---', alsoEmpty: [','] };

export const isFieldColumn = <T>(column: Column<T>): column is FieldColumn<T> => 'field' in column;
export const isButtonColumn = <T>(column: Column<T>): column is ButtonColumn<T> => 'button' in column;

const isMissing = (value: unknown, emptyCells: EmptyCells) =>
  !hasValue(value) || !!emptyCells.alsoEmpty?.includes(value);

/** Whether the value of a cell is missing. Some servers send dashes for missing values. */
export const isEmptyCell = <T>({ field, emptyText }: FieldColumn<T>, row: T, emptyCells: EmptyCells) =>
  typeof emptyText !== 'function' && (isMissing(row[field], emptyCells) || /^-+$/.test(String(row[field])));

const amountFormat = new Intl.NumberFormat('en', { minimumFractionDigits: 2, maximumFractionDigits: 3 });

/** Formats a sum of money. Text that is not a number stays as it is. */
export const formatAmount = (value: unknown) => {
  if (!hasValue(value) || Number.isNaN(value)) return '–';
  const number = parseNumber(value);
  return Number.isFinite(number) ? amountFormat.format(number) : String(value);
};

export function getCellText<T>(column: FieldColumn<T>, row: T, emptyCells: EmptyCells) {
  const value: unknown = row[column.field];
  if (isMissing(value, emptyCells))
    return typeof column.emptyText === 'function' ? column.emptyText(row) : (column.emptyText ?? emptyCells.text);
  if (column.text) return column.text(row);
  if (column.kind === 'amount') return formatAmount(value);
  if (column.kind === 'day') return formatDay(value as string);
  // Only timestamps in milliseconds are converted. Other dates are shown as the server sends them.
  if (column.kind === 'date' && isTimestamp(value)) return toSortableDate(value as number);
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

export const isNumericColumn = ({ kind }: Pick<FieldColumn<never>, 'kind'>) => kind === 'number' || kind === 'amount';

/**
 * Normalizes both a cell's text and the search text, so that they can be compared: without upper case, and in numeric
 * columns without thousands separators.
 */
export const toSearchableText = (column: Pick<FieldColumn<never>, 'kind'>, text: string) =>
  (isNumericColumn(column) ? text.replaceAll(',', '') : text).toLowerCase();

/** The field that identifies a record even after it has changed, or a function that returns its id. */
export type RowKey<T> = keyof T | ((row: T) => string);

/** Returns the id of a row as text, because servers send some ids as numbers; `undefined` if it has none. */
export function getRowId<T>(row: T, key?: RowKey<T>) {
  const id = typeof key === 'function' ? key(row) : key && row[key];
  return hasValue(id) ? String(id) : undefined;
}

/** Returns all fields that occur in any row, because servers leave out empty ones. */
export const getFieldNames = <T extends object>(rows: readonly T[]) =>
  [...new Set(rows.flatMap(row => Object.keys(row)))] as (keyof T & string)[];

export const getHeading = <T>({ title, unit }: FieldColumn<T>) => (unit ? `${title} (${unit})` : title);

export const isDateColumn = <T>({ kind }: FieldColumn<T>) => kind === 'date' || kind === 'day';

/** Returns a function for the sort value of a row; `undefined` if the column is sorted by its text. */
export function createSortValueGetter<T>(column: FieldColumn<T>) {
  const { field, kind, sortValue } = column;
  if (sortValue) return sortValue;
  if (isDateColumn(column)) return createDateSortValueGetter<T>(field);
  if (!kind) return undefined;
  return (row: T) => toSortableNumber(row[field]);
}

/** Returns the number for sorting. Values that are not numbers come first. */
export function toSortableNumber(value: unknown) {
  const number = parseNumber(value);
  return Number.isNaN(number) ? -Infinity : number;
}

/** Parses each date only once, because sorting a long list needs it millions of times. */
function createDateSortValueGetter<T>(field: keyof T) {
  const cache = new Map<unknown, string>();
  return (row: T) => {
    const value = row[field];
    let sortableDate = cache.get(value);
    if (sortableDate === undefined) {
      sortableDate = toSortableDate(value as string);
      cache.set(value, sortableDate);
    }
    return sortableDate;
  };
}

/** Combines neighbouring columns with the same group. Each column without a group gets an entry of its own. */
export function groupColumns<T>(columns: readonly FieldColumn<T>[]) {
  const groups: { title?: string; columns: FieldColumn<T>[] }[] = [];
  for (const column of columns) {
    const lastGroup = groups.at(-1);
    if (column.group && column.group === lastGroup?.title) lastGroup.columns.push(column);
    else groups.push({ title: column.group, columns: [column] });
  }
  return groups;
}

/** Returns the column that identifies the rows: the one marked as `rowHeader`, or otherwise the first one. */
export const findRowHeaderColumn = <T>(columns: readonly Column<T>[]) => {
  const fieldColumns = columns.filter(isFieldColumn);
  return fieldColumns.find(({ rowHeader }) => rowHeader) ?? fieldColumns.at(0);
};

/** Returns the fields of the columns. The field that identifies the rows comes first. */
export const getColumnFields = <T>(columns: readonly Column<T>[]) =>
  columns
    .filter(isFieldColumn)
    .sort((a, b) => Number(!!b.rowHeader) - Number(!!a.rowHeader))
    .map(({ field }) => field);

/** Returns the text that identifies a row for the user, such as its plate number. */
export function getRowName<T>(row: T, columns: readonly Column<T>[], emptyCells: EmptyCells) {
  const column = findRowHeaderColumn(columns);
  return column ? getCellText(column, row, emptyCells) : '';
}
