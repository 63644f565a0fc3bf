import type { Change } from '../data-grid/column';
import type { Question } from '../questions';
import type { SheetUpload } from '../sheet/sheet-upload';

interface Common extends Change {
  label: string;
  icon?: string;
  /** What people come to the page for. There is one at most. */
  primary?: boolean;
  /** Hides the action from a mode or a user that has no use for it. */
  when?: () => boolean;
  /** Asked before the action goes ahead, with a password where it takes one. */
  ask?: Question;
}

/**
 * What a list page can do: by itself, on its current row, on the ticked rows, or with a chosen spreadsheet. `missing`
 * is said when there is no such row; an action on ticked rows without it waits until there are some, on phones out
 * of sight.
 */
export type Action<T> =
  | (Common & { run: () => void })
  | (Omit<Common, 'ask'> & {
      onRow: (row: T) => unknown;
      noRowMessage?: string;
      /** Takes the first row where none is chosen. */
      orFirstRow?: boolean;
      ask?: Question | ((row: T) => Question);
      /** What follows a "Cancel" in that question. */
      onCancel?: () => void;
    })
  | (Common & { onTicked: (rows: readonly T[]) => unknown; noRowMessage?: string })
  | (Pick<Common, 'when'> & { upload: SheetUpload });

/** One with a button, unlike an upload. */
export type ButtonAction<T> = Exclude<Action<T>, { upload: unknown }>;

/** What the actions of a page work on, in the page's own words. */
export interface ActionGroups {
  ticked: string;
  row: string;
  list: string;
}
