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
  /** A resource that loads the rows, or the rows themselves. While this is `undefined`, the page shows no grid. */
  rows?: ValueOrFunction<
    (ServerResource<readonly T[]> & Partial<Pick<SearchResource<T>, 'foundNothing'>>) | readonly T[] | undefined
  >;
  /** The rows that match a search. The others are hidden; `undefined` shows all rows. */
  searchResults?: () => readonly T[] | undefined;
  /** A row with totals, which stays visible beneath the others. */
  totals?: () => T | undefined;
  /** Identifies a row, so that the current row stays selected after a reload. */
  key?: RowKey<T>;
  /** Deselects the current row when the list is reloaded, although there is a `key`. */
  deselectOnReload?: boolean;
  /**
   * How many rows can be ticked. With 'many' and 'all', the heading has a box that ticks all rows. 'many' hides it if
   * there is a `findTickError`.
   */
  ticks?: 'one' | 'many' | 'all';
  pageSizes?: number[];
  /** Returns why a row can't be ticked; `undefined` if it can. */
  findTickError?: (row: T) => string | undefined;
  /** Shown before the user has chosen what to load: what the list will show, and what to choose or type for it. */
  prompt?: string;
  /** Shown if there are no rows. "No rows" by default. */
  emptyMessage?: ValueOrFunction<string>;
  emptyCells?: ValueOrFunction<EmptyCells>;
  columns: ValueOrFunction<readonly Column<T>[]>;
  actions?: readonly Action<T>[];
  /** Groups the actions by the rows that they work on, for pages with many of them. Phones show a menu instead. */
  actionGroups?: ActionGroups;
  exports?: ValueOrFunction<readonly ListExport<T>[]>;
  /** Shows the records as cards on phones. */
  card?: CardOptions<T>;
}

/**
 * Converts a table for pages that switch between lists with different types of records. Call it with a literal, so that
 * the compiler checks the columns and actions against the type of the records.
 */
export const genericTable = <T extends object>(table: Table<T>) => table as unknown as Table<object>;

/** Returns the current value of a part that may be a function. */
export const resolveValue = <V extends object | string | undefined>(part: ValueOrFunction<V>): V =>
  typeof part === 'function' ? (part as () => V)() : part;
