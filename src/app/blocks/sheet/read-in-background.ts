import { Sheet, SheetError } from './sheet';

export interface SheetContent<R> {
  records: R[];
  /** The row number of each record in the sheet. */
  rowNumbers: number[];
  /** Number of non-empty rows that are hidden in the sheet, e.g. by a filter. */
  hiddenRowCount: number;
  /** Row number of the last record that looks like a total. */
  totalRowNumber?: number;
}

/** Sent by the worker: either a batch of records, or an error message if the file can't be used. */
export type WorkerMessage<R> =
  (SheetContent<R> & { isLast: boolean }) | { errorMessage: string; showWhen: SheetError['showWhen'] };

/**
 * Reads a spreadsheet's records in a web worker. They arrive in batches, because one large message would block the
 * page.
 */
export function readInBackground<R>(file: File, sheet: Sheet<R>) {
  const worker = new Worker(new URL('./sheet.worker', import.meta.url), { type: 'module' });
  return new Promise<SheetContent<R>>((resolve, reject) => {
    const records: R[] = [];
    const rowNumbers: number[] = [];
    worker.onmessage = ({ data: message }: MessageEvent<WorkerMessage<R>>) => {
      if ('errorMessage' in message)
        return reject(new SheetError(message.errorMessage, { showWhen: message.showWhen }));
      records.push(...message.records);
      rowNumbers.push(...message.rowNumbers);
      if (message.isLast) resolve({ ...message, records, rowNumbers });
    };
    worker.onerror = () => reject(new SheetError('The file could not be read. Please choose it again.'));
    worker.postMessage({ file, sheet });
  });
}
