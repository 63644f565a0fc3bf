import type { Change, RowHandler } from '../data-grid/column';
import type { Question } from '../questions';
import type { SheetUpload } from '../sheet/sheet-upload';

interface CommonOptions extends Change {
  label: string;
  icon?: string;
  /** Highlights the button as the page's main action. Don't show more than one primary action at a time. */
  primary?: boolean;
  /** Whether to show the action, for example only in one mode or to certain users. */
  when?: () => boolean;
  /** Confirmation prompt to show before the action runs. It can ask for a password. */
  confirmation?: Question;
}

/**
 * An action on a list page. It has one of these handlers:
 * - `run` works on the list as a whole
 * - `onRow` works on the current row
 * - `onTicked` works on the ticked rows
 * - `upload` uploads a spreadsheet
 *
 * `noRowMessage` is shown if the user hasn't selected a row. Without this message, an `onTicked` action stays disabled
 * until a row is ticked. On phones, it stays hidden instead.
 */
export type Action<T> =
  | (CommonOptions & { run: () => void; cancelIfRowsChanged?: false })
  | (Omit<CommonOptions, 'confirmation'> &
      RowHandler<'onRow', T> & {
        noRowMessage?: string;
        /** Falls back to the first row if there's no current row. */
        orFirstRow?: boolean;
        confirmation?: Question | ((row: T) => Question);
        /** Runs if the user cancels the confirmation prompt or enters a wrong password. */
        onCancel?: () => void;
      })
  | (CommonOptions & RowHandler<'onTicked', readonly T[]> & { noRowMessage?: string })
  | (Pick<CommonOptions, 'when'> & { upload: SheetUpload });

/** An action with a single button. This excludes uploads, which have their own controls. */
export type ButtonAction<T> = Exclude<Action<T>, { upload: unknown }>;

/** An action on the current row or on the ticked rows. */
export type RowAction<T> = Exclude<ButtonAction<T>, { run: unknown }>;

/** Headings for the three groups of actions: on the ticked rows, on the current row, and on the whole list. */
export interface ActionGroups {
  ticked: string;
  row: string;
  list: string;
}
