import type { Change, RowHandler } from '../data-grid/column';
import type { Question } from '../questions';
import type { SheetUpload } from '../sheet/sheet-upload';

interface CommonOptions extends Change {
  label: string;
  icon?: string;
  /** Highlights the button as the main action of the page. At most one action is primary. */
  primary?: boolean;
  /** Whether the action is shown, for example only in one mode or for some users. By default it always is. */
  when?: () => boolean;
  /** Question before the action runs. It can require a password. */
  confirmation?: Question;
}

/**
 * An action of a list page. It works on the list as a whole (`run`), on the current row (`onRow`), on the ticked rows
 * (`onTicked`), or uploads a spreadsheet (`upload`). `noRowMessage` is shown if the user has not chosen a row. Until a
 * row is ticked, an action on ticked rows that has no such message is disabled, or hidden on phones.
 */
export type Action<T> =
  | (CommonOptions & { run: () => void; cancelIfRowsChanged?: false })
  | (Omit<CommonOptions, 'confirmation'> &
      RowHandler<'onRow', T> & {
        noRowMessage?: string;
        /** Uses the first row if there is no current one. */
        orFirstRow?: boolean;
        confirmation?: Question | ((row: T) => Question);
        /** Runs if the user cancels the question. */
        onCancel?: () => void;
      })
  | (CommonOptions & RowHandler<'onTicked', readonly T[]> & { noRowMessage?: string })
  | (Pick<CommonOptions, 'when'> & { upload: SheetUpload });

/** An action with a single button. Uploads have their own controls. */
export type ButtonAction<T> = Exclude<Action<T>, { upload: unknown }>;

/** An action on the current row or on the ticked rows. */
export type RowAction<T> = Exclude<ButtonAction<T>, { run: unknown }>;

/** Headings for the groups of actions that work on the ticked rows, on the current row, and on the whole list. */
export interface ActionGroups {
  ticked: string;
  row: string;
  list: string;
}
