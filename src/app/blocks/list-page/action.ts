import type { Question } from '../questions';
import type { SheetUpload } from '../sheet/sheet-upload';

interface Common {
  label: string;
  icon?: string;
  /** Hides the action from a mode or a user that has no use for it. */
  when?: () => boolean;
  /** Asked before the action goes ahead. */
  ask?: Question;
}

/**
 * What a list page can do: by itself, on its current row, on the ticked rows, or with a chosen spreadsheet. `missing`
 * is said when there is no such row.
 */
export type Action<T> =
  | (Common & { run: () => void })
  | (Common & { onRow: (row: T) => void; missing?: string })
  | (Common & { onTicked: (rows: readonly T[]) => void; missing?: string })
  | (Pick<Common, 'when'> & { upload: SheetUpload });
