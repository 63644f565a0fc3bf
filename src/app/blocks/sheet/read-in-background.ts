import { Sheet, SheetError } from './sheet';

interface Found<R> {
  records: R[];
  /** Where each record stands in the sheet. */
  rows: number[];
  /** How many of them a filter hides. */
  hidden: number;
  /** The last row that may be a total. */
  total?: number;
}

/** The records come in pieces, so that the page never stands still while it takes them. */
export type Piece<R> = (Found<R> & { last: boolean }) | { problem: string; urgent: boolean };

/** Reads a spreadsheet's records in a worker. */
export function readInBackground<R>(file: File, sheet: Sheet<R>) {
  const worker = new Worker(new URL('./sheet.worker', import.meta.url), { type: 'module' });
  return new Promise<Found<R>>((resolve, reject) => {
    const records: R[] = [];
    const rows: number[] = [];
    worker.onmessage = ({ data }: MessageEvent<Piece<R>>) => {
      if ('problem' in data) return reject(new SheetError(data.problem, data.urgent));
      records.push(...data.records);
      rows.push(...data.rows);
      if (data.last) resolve({ ...data, records, rows });
    };
    worker.onerror = () => reject(new SheetError('The file could not be read. Please choose it again.'));
    worker.postMessage({ file, sheet });
  });
}
