import { isTimestamp, formatDay, toSortableDate } from '@app/services/dates';
import { hasValue } from '@app/services/missing-values';
import { parseNumber } from '@app/services/numbers';
import type { Question } from '../questions';

/** A column that displays one field of each record. */
export interface FieldColumn<T> {
  field: keyof T & string;
  title: string;
  /** Wraps a long title onto several lines, so that the column can be narrower. */
  wrapTitle?: boolean;
  /** Shown in brackets after the title, but left out of exports and printouts. */
  unit?: string;
  /** Heading colour, for columns whose colour has a meaning, such as a status. */
  colour?: string;
  /** Centres both the heading and the cells. */
  centred?: boolean;
  /** Minimum width in pixels. By default, it depends on the longest text in the column. */
  width?: number;
  /** Lets the column take up all remaining space. Meant for live lists, where we don't measure the texts. */
  fillsSpace?: boolean;
  /** Heading that spans this column and any neighbours in the same group. */
  group?: string;
  /**
   * Sorts the column by value instead of text, and aligns it to the right unless it's `centred`. An `amount` is shown
   * with two or three decimals, because some currencies have three. A `day` is a date without a time, even if the
   * server sends one.
   */
  kind?: 'number' | 'amount' | 'date' | 'day';
  /**
   * Marks the column that identifies the rows. It stays visible on phones while the others scroll. If no column is
   * marked, we use the first one.
   */
  rowHeader?: boolean;
  /**
   * Returns the text of a cell that isn't empty, for example a masked number. The grid caches it, so it may only depend
   * on the row, and rows must not be mutated. Live lists have no cache.
   */
  text?: (row: T) => string;
  /** Text for empty cells in this column. Defaults to the grid's text for empty cells. */
  emptyText?: string | ((row: T) => string);
  cellColours?: (row: T) => CellColours | undefined;
  /** Returns the URL of a picture to show before the text. */
  picture?: (row: T) => string;
  /**
   * Returns parts with pictures and badges to show instead of the plain text. Filters, sorting and exports ignore them,
   * so the field itself still needs a text.
   */
  parts?: (row: T) => readonly CellPart[];
  /** Returns a custom value to sort by, for example the number of seconds in a duration. */
  sortValue?: (row: T) => string | number;
  /** Runs when the user clicks a cell. The click also selects the row. */
  onClick?: (row: T) => void;
  /** Wraps long texts instead of cutting them off. */
  multiline?: boolean;
}

/**
 * How an action changes its rows. If any of these options is set for an action on rows, list pages first refresh the
 * rows if they may be outdated, because other users may have changed them.
 */
export interface Change {
  /** Reloads the list before the action if it may be outdated. The other two options imply this one. */
  refreshRowsFirst?: boolean;
  /**
   * Cancels the action if a refresh shows that anything in its rows has changed, even a field without a column. Use
   * this for payments and decisions, but not if the rows contain values that change by themselves, such as an odometer
   * reading.
   *
   * The refresh is skipped if the list was loaded less than 30 seconds ago.
   */
  cancelIfRowsChanged?: boolean;
  /**
   * Styles the button as destructive, and asks for confirmation even if the action has no `confirmation` of its own.
   */
  isDestructive?: boolean;
}

/**
 * An action's handler, stored under the key `Name`. It takes one row or several. With `cancelIfRowsChanged`, the
 * handler must return a promise, because we only check the rows again for requests that are sent while this promise is
 * pending.
 */
export type RowHandler<Name extends string, Rows> =
  | ({ cancelIfRowsChanged: true } & Record<Name, (rows: Rows) => Promise<unknown>>)
  | ({ cancelIfRowsChanged?: false } & Record<Name, (rows: Rows) => unknown>);

export const changesData = ({ refreshRowsFirst, cancelIfRowsChanged, isDestructive }: Change) =>
  !!(refreshRowsFirst || cancelIfRowsChanged || isDestructive);

/**
 * Whether an action is blocked because its list is stale. If the reload has failed, actions that don't change anything
 * can run anyway.
 */
export const mustWaitForRefresh = (action: Change, isStale = false, hasFailed = false) =>
  isStale && (changesData(action) || !hasFailed);

/**
 * A column with a button in each row. If `onClick` returns a promise, we ignore further clicks on the same button until
 * it settles.
 */
export type ButtonColumn<T> = ButtonColumnOptions<T> & RowHandler<'onClick', T>;

interface ButtonColumnOptions<T> extends Change {
  /** Label of the button. */
  button: string;
  title?: string;
  /** Field that exported files contain in place of the button. */
  exportField?: keyof T & string;
  confirmation?: Question | ((row: T) => Question);
  /**
   * Returns an error message if the action isn't possible for a row. The user sees it instead of the confirmation
   * prompt, and the action doesn't run.
   */
  findRowError?: (row: T) => string | undefined;
}

/** Part of a cell. Parts are laid out in two columns, except for those with `isFullWidth`. */
export interface CellPart {
  text?: string | null;
  /** URL of a small picture before the text. */
  picture?: string;
  /** Shown in a badge after the text. */
  badge?: number | string;
  /** Puts the part on a line of its own. */
  isFullWidth?: boolean;
}

export interface CellColours {
  background: string;
  ink: string;
}

export type Column<T> = FieldColumn<T> | ButtonColumn<T>;

/** Lists with this many rows or fewer need neither filters nor a search field. */
export const shortListLength = 10;

/** What to show in empty cells, and which other values count as empty. */
export interface EmptyCells {
  text: string;
  alsoEmpty?: readonly unknown[];
}

/**
 * The default for lists. Some servers send a lone comma if both parts of an address or number are missing, so we treat
 * it as empty.
 */
export const dashes: EmptyCells = { text: '---', alsoEmpty: [','] };

export const isFieldColumn = <T>(column: Column<T>): column is FieldColumn<T> => 'field' in column;
export const isButtonColumn = <T>(column: Column<T>): column is ButtonColumn<T> => 'button' in column;

const isMissing = (value: unknown, emptyCells: EmptyCells) =>
  !hasValue(value) || !!emptyCells.alsoEmpty?.includes(value);

/**
 * Whether a cell counts as empty. This includes dashes, which some servers send for missing values, but not cells whose
 * `emptyText` is computed from the row.
 */
export const isEmptyCell = <T>({ field, emptyText }: FieldColumn<T>, row: T, emptyCells: EmptyCells) =>
  typeof emptyText !== 'function' && (isMissing(row[field], emptyCells) || /^-+$/.test(String(row[field])));

const amountFormat = new Intl.NumberFormat('en', { minimumFractionDigits: 2, maximumFractionDigits: 3 });

/** Formats an amount of money. Missing values become a dash, and text that isn't a number stays as it is. */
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
  // Only convert timestamps in milliseconds. Other dates are shown the way the server sends them.
  if (column.kind === 'date' && isTimestamp(value)) return toSortableDate(value as number);
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

export const isNumericColumn = ({ kind }: Pick<FieldColumn<never>, 'kind'>) => kind === 'number' || kind === 'amount';

/**
 * Normalizes a cell's text or a search term, so that the two can be compared. Ignores case, surrounding spaces (which
 * pasted text may have) and, in numeric columns, thousands separators.
 */
export const toSearchableText = (column: Pick<FieldColumn<never>, 'kind'>, text: string) =>
  (isNumericColumn(column) ? text.replaceAll(',', '') : text).trim().toLowerCase();

/**
 * The field that identifies a record, or a function that returns its ID. The ID must stay the same when the record
 * changes.
 */
export type RowKey<T> = keyof T | ((row: T) => string);

/**
 * Returns a row's ID, or `undefined` if the row has none or there's no `key`. Some servers send IDs as numbers, so we
 * convert them to strings.
 */
export function getRowId<T>(row: T, key?: RowKey<T>) {
  const id = typeof key === 'function' ? key(row) : key && row[key];
  return hasValue(id) ? String(id) : undefined;
}

/** Collects the field names from all rows, because servers may leave out empty fields. */
export const getFieldNames = <T extends object>(rows: readonly T[]) =>
  [...new Set(rows.flatMap(row => Object.keys(row)))] as (keyof T & string)[];

export const getHeading = <T>({ title, unit }: FieldColumn<T>) => (unit ? `${title} (${unit})` : title);

export const isDateColumn = <T>({ kind }: FieldColumn<T>) => kind === 'date' || kind === 'day';

/** Returns a function that gets a row's sort value, or `undefined` if the column is sorted by its text. */
export function createSortValueGetter<T>(column: FieldColumn<T>) {
  const { field, kind, sortValue } = column;
  if (sortValue) return sortValue;
  if (isDateColumn(column)) return createDateSortValueGetter<T>(field);
  if (!kind) return undefined;
  return (row: T) => toSortableNumber(row[field]);
}

/** Converts a value to a number for sorting. Anything that isn't a number counts as the lowest value. */
export function toSortableNumber(value: unknown) {
  const number = parseNumber(value);
  return Number.isNaN(number) ? -Infinity : number;
}

/** Caches the parsed dates, because sorting a long list needs them millions of times. */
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

/** Groups neighbouring columns that share a `group`. A column without one gets an entry of its own. */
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

/** Returns the columns' fields, starting with the one that identifies the rows. */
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
