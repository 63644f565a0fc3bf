import { anySuccess } from '@app/blocks/server-actions';
import { pdfFile, ListExport, printout, excelFile } from '@app/blocks/grid-export';
import type { FieldColumn } from '@app/blocks/data-grid/column';
import type { Question } from '@app/blocks/questions';
import { phoneLayout } from '@app/services/phone/device';

/** What a list of the school is kept as, all under one title. */
export const files = <T>(title: string, columns: readonly FieldColumn<T>[], onPaper = title): ListExport<T>[] => [
  excelFile(title, columns),
  pdfFile(title, columns),
  printout(onPaper),
];

/** What empty cells show. */
export const emptyCells = { text: '----' };

/** On phones the row stays chosen while its record is edited, since it takes more taps there to choose it again. */
export const forgets = !phoneLayout.matches;

export const deletionQuestion: Question = { header: 'Delete ', message: 'Are you sure you want to delete?' };

/** What the user reads when the server deletes no record. */
export const undeleted = { refused: 'Please Contact Support Team' };

/** What the user reads when a record was saved. */
export const saved = (what: string) => (_: unknown, edited?: unknown) =>
  anySuccess(`${what} ${edited ? 'Updated' : 'Added'} Successfully`);
