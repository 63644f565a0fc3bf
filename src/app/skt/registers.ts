import { pdfFile, ListExport, printout, excelFile } from '@app/blocks/grid-export';
import type { FieldColumn } from '@app/blocks/data-grid/column';
import type { Question } from '@app/blocks/questions';
import { phoneLayout } from '@app/services/phone/device';

interface ExportOptions<T> {
  title: string;
  columns: readonly FieldColumn<T>[];
  /** Title of the printout, if it differs from the title of the files. */
  printoutTitle?: string;
}

/** Returns the exports of a list: a spreadsheet, a PDF and a printout. */
export const buildExports = <T>({ title, columns, printoutTitle = title }: ExportOptions<T>): ListExport<T>[] => [
  excelFile(title, columns),
  pdfFile(title, columns),
  printout(printoutTitle),
];

export const emptyCells = { text: '----' };

/**
 * Whether a list clears its selection when it reloads, for example after an edit. Phones keep the selection, because it
 * takes more taps to select the row again.
 */
export const deselectOnReload = !phoneLayout.matches;

export const deletionQuestion: Question = { header: 'Delete ', message: 'Are you sure you want to delete?' };

/** Message if the server refuses to delete a record. */
export const contactSupportMessage = 'Please Contact Support Team';
