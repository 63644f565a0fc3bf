import { Sheet, SheetProblem } from './sheet';

/** The records come in pieces, so that the page never stands still while it takes them. */
export type Piece<R> = { records: R[]; last: boolean } | { problem: string; urgent: boolean };

/** Reads a spreadsheet's records in a worker. */
export function readInBackground<R>(file: File, sheet: Sheet<R>) {
  const worker = new Worker(new URL('./sheet.worker', import.meta.url), { type: 'module' });
  return new Promise<R[]>((resolve, reject) => {
    const records: R[] = [];
    worker.onmessage = ({ data }: MessageEvent<Piece<R>>) => {
      if ('problem' in data) return reject(new SheetProblem(data.problem, data.urgent));
      records.push(...data.records);
      if (data.last) resolve(records);
    };
    worker.onerror = () => reject(new SheetProblem('The spreadsheet reader can’t be loaded'));
    worker.postMessage({ file, sheet });
  });
}
