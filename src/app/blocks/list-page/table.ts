import { ServerResource } from '@app/services/server-resource';
import { CardOptions } from '../card/card-list.component';
import { Column, EmptyCells, Key } from '../data-grid/column';
import { ListExport } from '../grid-export';
import { Action, ActionGroups } from './action';
import type { SearchResource } from './search-resource';

/** What changes while the list stands is given as a function, or as a signal. */
type ValueOrFunction<V> = V | (() => V);

/** What a list shows, and what can be done with it. */
export interface Table<T extends object> {
  /** What a request brings, or rows that the page has already. Without any there is no grid yet. */
  rows?: ValueOrFunction<
    (ServerResource<readonly T[]> & Partial<Pick<SearchResource<T>, 'foundNothing'>>) | readonly T[] | undefined
  >;
  /** Those of the rows that a search has found. */
  searchResults?: () => readonly T[] | undefined;
  /** A last row of sums, which stays in sight below the others. */
  totals?: () => T | undefined;
  /** By this the current row is found again after a reload. */
  key?: Key<T>;
  /** Lets go of the current row after a reload. */
  deselectOnReload?: boolean;
  /** With 'all' one box ticks every row that can be chosen. */
  ticks?: 'one' | 'many' | 'all';
  pageSizes?: number[];
  /** Why a row can't be chosen. Then rows are ticked one by one, unless it says 'all'. */
  findTickError?: (row: T) => string | undefined;
  /** What will stand here, and what to choose or type for it. */
  prompt?: string;
  /** Said in place of rows, where there are none. */
  emptyMessage?: ValueOrFunction<string>;
  emptyCells?: ValueOrFunction<EmptyCells>;
  columns: ValueOrFunction<readonly Column<T>[]>;
  actions?: readonly Action<T>[];
  /** Puts the many actions of a page in order, by what they work on. Phones have their menu. */
  actionGroups?: ActionGroups;
  exports?: ValueOrFunction<readonly ListExport<T>[]>;
  /** Phones show the records so, in place of a grid. */
  card?: CardOptions<T>;
}

/** One of the tables of a page whose tabs list records of different types. Here its parts are checked together. */
export const genericTable = <T extends object>(table: Table<T>) => table as unknown as Table<object>;

/** How a part that may change is now. */
export const resolveValue = <V extends object | string | undefined>(part: ValueOrFunction<V>): V =>
  typeof part === 'function' ? (part as () => V)() : part;
