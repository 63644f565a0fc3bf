import { ServerResource } from '@app/services/server-resource';
import { CardOptions } from '../card/card-list.component';
import { Column, EmptyCells, RowKey } from '../data-grid/column';
import { ListExport } from '../grid-export';
import { Action, ActionGroups } from './action';
import type { SearchResource } from './search-resource';

/** A fixed value, or a function or signal if the value changes while the list is shown. */
type ValueOrFunction<V> = V | (() => V);

/** Describes a list: its rows and columns, and the actions that it offers. */
export interface Table<T extends object> {
  /**
   * The rows, or a resource that loads them. While this is `undefined`, the page shows the `prompt` instead of the
   * list.
   */
  rows?: ValueOrFunction<
    (ServerResource<readonly T[]> & Partial<Pick<SearchResource<T>, 'foundNothing'>>) | readonly T[] | undefined
  >;
  /** Limits the grid to these rows, for example while the user is searching. `undefined` shows all rows. */
  searchResults?: () => readonly T[] | undefined;
  /** A row with totals, pinned below the other rows. */
  totals?: () => T | undefined;
  /** Identifies a row, so that the current one stays selected after a reload. */
  key?: RowKey<T>;
  /**
   * Deselects the current row when the list reloads, for example after an edit, even if its `key` would let us find it
   * again. A refresh before an action keeps the row selected.
   */
  deselectOnReload?: boolean;
  /**
   * How many rows the user can tick. 'many' and 'all' add a checkbox to the header that ticks all selectable rows on
   * the current page, but 'many' leaves it out if there is a `findTickError`.
   */
  ticks?: 'one' | 'many' | 'all';
  pageSizes?: number[];
  /** Returns the reason why a row can't be ticked, or `undefined` if it can. */
  findTickError?: (row: T) => string | undefined;
  /** Placeholder until the user has chosen what to load, e.g. "Choose a company to see its vehicles." */
  prompt?: string;
  /** Shown if there are no rows. "No rows" by default. */
  emptyMessage?: ValueOrFunction<string>;
  emptyCells?: ValueOrFunction<EmptyCells>;
  columns: ValueOrFunction<readonly Column<T>[]>;
  actions?: readonly Action<T>[];
  /** Headings that group the actions by the rows they work on, for pages with many actions. Not used on phones. */
  actionGroups?: ActionGroups;
  exports?: ValueOrFunction<readonly ListExport<T>[]>;
  /** Shows the records as cards on phones. */
  card?: CardOptions<T>;
}

/**
 * Hides the record type, so that a page can switch between tables with different records. Pass an object literal, so
 * that the compiler still checks the columns and actions against the record type.
 */
export const genericTable = <T extends object>(table: Table<T>) => table as unknown as Table<object>;

/** Unwraps a `ValueOrFunction`. */
export const resolveValue = <V extends object | string | undefined>(part: ValueOrFunction<V>): V =>
  typeof part === 'function' ? (part as () => V)() : part;
