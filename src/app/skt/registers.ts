import { pdfFile, ListExport, printout, excelFile } from '@app/blocks/grid-export';
import type { FieldColumn } from '@app/blocks/data-grid/column';
import type { Question } from '@app/blocks/questions';
import { phoneLayout } from '@app/services/phone/device';

interface ExportOptions<T> {
  title: string;
  columns: readonly FieldColumn<T>[];
  /** Title of the printout. Defaults to `title`. */
  printoutTitle?: string;
}

/** Builds the export options for a list: a spreadsheet, a PDF and a printout. */
export const buildExports = <T>({ title, columns, printoutTitle = title }: ExportOptions<T>): ListExport<T>[] => [
  excelFile(title, columns),
  pdfFile(title, columns),
  printout(printoutTitle),
];

export const emptyCells = { text: '----' };

/**
 * Whether to clear the selected row when a list reloads, e.g. after an edit. We keep it on phones, where reselecting it
 * takes more taps.
 */
export const deselectOnReload = !phoneLayout.matches;

export const deletionQuestion: Question = { header: 'Delete ', message: 'Are you sure you want to delete?' };

/** Shown if the server refuses to delete a record. */
export const contactSupportMessage = 'Please Contact Support Team';
