import { isTimestamp, formatDay, toSortableDate } from '@app/services/dates';
import { hasValue } from '@app/services/missing-values';
import { parseNumber } from '@app/services/numbers';
import type { Question } from '../questions';

/** A column that shows a field of the record. A field that the record does not have does not compile. */
export interface FieldColumn<T> {
  field: keyof T & string;
  title: string;
  /** The title takes several lines where it is longer than what stands beneath it. */
  wrapTitle?: boolean;
  /** Follows the title on screen; files and paper have the title alone. */
  unit?: string;
  /** Colours the heading, where a colour has a meaning of its own: that of a status, say. */
  colour?: string;
  /** Heading and cells stand in the middle. */
  centred?: boolean;
  /** The least that it takes, for a list that must fit exactly. Others go by their texts. */
  width?: number;
  /** Takes all the room that is left, in a list that never rests and so does not go by its texts. */
  fillsSpace?: boolean;
  /** The heading that this column stands under, together with its neighbours of the same group. */
  group?: string;
  /**
   * Numbers, amounts (with two decimals, or the three of some currencies) and dates stand right, and are sorted by what
   * they mean. A `day` has no time, though its server writes one.
   */
  kind?: 'number' | 'amount' | 'date' | 'day';
  /** Tells one row from another, and stays in sight on phones. The first column does, unless another says so. */
  rowHeader?: boolean;
  /**
   * What is shown instead of the value: a masked number, an amount in words. It may depend on nothing but the row, and no
   * row may be changed in place: the grid remembers the text. Only a list that never rests asks each time.
   */
  text?: (row: T) => string;
  /** What an empty cell shows, where the grid's own rule does not fit. */
  emptyText?: string | ((row: T) => string);
  cellColours?: (row: T) => CellColours | undefined;
  /** The address of a picture that stands before the text. */
  picture?: (row: T) => string;
  /** What is drawn in place of the text, by which the column is still filtered, sorted and written to files. */
  parts?: (row: T) => readonly CellPart[];
  /** What the column is sorted by, where that is not the text. */
  sortValue?: (row: T) => string | number;
  /** What a click on the cell does, beside choosing its row. */
  press?: (row: T) => void;
  /** Shows long text whole, on several lines. */
  multiline?: boolean;
}

/**
 * What an action does to its rows. Where it changes them, it gets them as they are now, since somebody else may have
 * changed them after the list had come.
 */
export interface Change {
  edits?: boolean;
  /**
   * For what is paid, or decided once. It is not done when anything in the rows has changed, also what no column shows. So
   * they must hold nothing that changes by itself, such as an odometer. What it does hands back its promise: until that is
   * kept, the first change that goes to the server is checked so.
   */
  ifUnchanged?: boolean;
  /** Looks like what it does, and asks first in words of its own where `ask` has none. */
  removes?: boolean;
}

export const isChange = ({ edits, ifUnchanged, removes }: Change) => !!(edits || ifUnchanged || removes);

/** Whether an action has to wait for the list. Where the new one did not come, the old one is still good to look at. */
export const mustWait = (action: Change, isOld = false, failed = false) => isOld && (isChange(action) || !failed);

/** A column of buttons, each acting on the row it stands in. */
export interface ButtonColumn<T> extends Change {
  button: string;
  title?: string;
  /** The field that files have in its place. */
  exportField?: keyof T & string;
  ask?: Question | ((row: T) => Question);
  /** Why it can't be pressed for a row, told in place of the question. */
  findRowError?: (row: T) => string | undefined;
  /** A promise holds the button back until it is kept, so that a double click writes one file. */
  press: (row: T) => unknown;
}

/** Two of them stand side by side, unless one is `whole` and has a line to itself. */
export interface CellPart {
  text?: string | null;
  /** The address of a small picture before the text. */
  picture?: string;
  /** Follows the text in a badge. */
  count?: number | string;
  whole?: boolean;
}

export interface CellColours {
  background: string;
  ink: string;
}

export type Column<T> = FieldColumn<T> | ButtonColumn<T>;

/** Lists up to this length are looked over without a filter. */
export const shortListLength = 10;

/** What an empty cell shows, and which values count as empty beside the missing ones. */
export interface EmptyCells {
  text: string;
  alsoEmpty?: readonly unknown[];
}

/** Addresses and numbers arrive as a lone comma when neither part is known. */
export const dashes: EmptyCells = { text: '---', alsoEmpty: [','] };

export const isField = <T>(column: Column<T>): column is FieldColumn<T> => 'field' in column;
export const isButton = <T>(column: Column<T>): column is ButtonColumn<T> => 'button' in column;

const isMissing = (value: unknown, empty: EmptyCells) => !hasValue(value) || !!empty.alsoEmpty?.includes(value);

/** Whether a cell only says that its value is missing. Some servers send dashes for it. */
export const isEmptyCell = <T>({ field, emptyText: own }: FieldColumn<T>, row: T, empty: EmptyCells) =>
  typeof own !== 'function' && (isMissing(row[field], empty) || /^-+$/.test(String(row[field])));

/** A sum of money, as all lists show it. */
export const formatAmount = (value: unknown) => {
  if (!hasValue(value) || Number.isNaN(value)) return '–';
  const number = parseNumber(value);
  return Number.isFinite(number) ? amount.format(number) : String(value);
};

const amount = new Intl.NumberFormat('en', { minimumFractionDigits: 2, maximumFractionDigits: 3 });

export function cellText<T>(column: FieldColumn<T>, row: T, empty: EmptyCells) {
  const value: unknown = row[column.field];
  if (isMissing(value, empty))
    return typeof column.emptyText === 'function' ? column.emptyText(row) : (column.emptyText ?? empty.text);
  if (column.text) return column.text(row);
  if (column.kind === 'amount') return formatAmount(value);
  if (column.kind === 'day') return formatDay(value as string);
  // Other dates stay as they came, but nobody can read milliseconds.
  if (column.kind === 'date' && isTimestamp(value)) return toSortableDate(value as number);
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

export const isNumeric = ({ kind }: Pick<FieldColumn<never>, 'kind'>) => kind === 'number' || kind === 'amount';

/** What a search goes by, on both sides. People know a number without the commas of its thousands. */
export const searchableText = (column: Pick<FieldColumn<never>, 'kind'>, text: string) =>
  (isNumeric(column) ? text.replaceAll(',', '') : text).toLowerCase();

/** Tells who a record is, however it has changed. Servers write some numbers as texts, and leave some out. */
export type Key<T> = keyof T | ((row: T) => string);
export function rowId<T>(row: T, key?: Key<T>) {
  const id = typeof key === 'function' ? key(row) : key && row[key];
  return hasValue(id) ? String(id) : undefined;
}

/** The fields that any of the rows has, in the order in which they first come. Each row may lack some, the first too. */
export const fieldsIn = <T extends object>(rows: readonly T[]) =>
  [...new Set(rows.flatMap(row => Object.keys(row)))] as (keyof T & string)[];

export const headingOf = <T>({ title, unit }: FieldColumn<T>) => (unit ? `${title} (${unit})` : title);

export const isDate = <T>({ kind }: FieldColumn<T>) => kind === 'date' || kind === 'day';

/** What the rows are sorted by. */
export function sortValueOf<T>(column: FieldColumn<T>) {
  const { field, kind, sortValue } = column;
  if (sortValue) return sortValue;
  if (isDate(column)) return byDate<T>(field);
  if (!kind) return undefined;
  return (row: T) => toSortableNumber(row[field]);
}

/** What numbers are sorted by. Whatever is none comes first. */
export function toSortableNumber(value: unknown) {
  const number = parseNumber(value);
  return Number.isNaN(number) ? -Infinity : number;
}

/** Each date is read once, since a long list asks for it millions of times. */
function byDate<T>(field: keyof T) {
  const read = new Map<unknown, string>();
  return (row: T) => {
    const written = row[field];
    let date = read.get(written);
    if (date === undefined) read.set(written, (date = toSortableDate(written as string)));
    return date;
  };
}

/** Neighbours of one group stand together; a column without one stands alone. */
export function groupColumns<T>(columns: readonly FieldColumn<T>[]) {
  const groups: { title?: string; columns: FieldColumn<T>[] }[] = [];
  for (const column of columns) {
    const last = groups.at(-1);
    if (column.group && column.group === last?.title) last.columns.push(column);
    else groups.push({ title: column.group, columns: [column] });
  }
  return groups;
}

/** The column that names the rows. */
export const rowHeaderColumn = <T>(columns: readonly Column<T>[]) => {
  const fields = columns.filter(isField);
  return fields.find(({ rowHeader }) => rowHeader) ?? fields.at(0);
};

export function rowName<T>(row: T, columns: readonly Column<T>[], empty: EmptyCells) {
  const column = rowHeaderColumn(columns);
  return column ? cellText(column, row, empty) : '';
}
