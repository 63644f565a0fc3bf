import { Latest } from '@app/services/latest';
import { CardLook } from '../card/card-list.component';
import { Column } from '../data-grid/column';
import { ListExport } from '../grid-export';
import { Action } from './action';

/** What a list shows and does, by the names of the list page's inputs. */
export interface Table<T extends object> {
  rows?: Latest<readonly T[]>;
  columns: readonly Column<T>[];
  actions?: readonly Action<T>[];
  exports?: readonly ListExport<T>[];
  card?: CardLook<T>;
}

/** One of the tables of a page whose tabs list records of different types. Here its parts are checked together. */
export const tableOf = <T extends object>(table: Table<T>) => table as unknown as Table<object>;
