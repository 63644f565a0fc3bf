import { Sheet, SheetProblem } from './sheet';

/** The records come in pieces, so that the page never stands still while it takes them. */
export type Piece<R> =
  { records: R[]; rows: number[]; last: boolean; hidden: number } | { problem: string; urgent: boolean };

/** Reads a spreadsheet's records in a worker, with their rows, and tells how many of them a filter hides in it. */
export function readInBackground<R>(file: File, sheet: Sheet<R>) {
  const worker = new Worker(new URL('./sheet.worker', import.meta.url), { type: 'module' });
  return new Promise<{ records: R[]; rows: number[]; hidden: number }>((resolve, reject) => {
    const records: R[] = [];
    const rows: number[] = [];
    worker.onmessage = ({ data }: MessageEvent<Piece<R>>) => {
      if ('problem' in data) return reject(new SheetProblem(data.problem, data.urgent));
      records.push(...data.records);
      rows.push(...data.rows);
      if (data.last) resolve({ records, rows, hidden: data.hidden });
    };
    worker.onerror = () => reject(new SheetProblem('The spreadsheet reader can’t be loaded'));
    worker.postMessage({ file, sheet });
  });
}
