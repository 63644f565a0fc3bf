import { inspectWorkbook } from './inspect-workbook';
import { readCells } from './read-cells';
import type { Piece } from './read-in-background';
import { recordsOf, Sheet, SheetError } from './sheet';

const pieceLength = 1000;
const hand = (piece: Piece<object>) => postMessage(piece);

addEventListener('message', async ({ data: { file, sheet } }: MessageEvent<{ file: File; sheet: Sheet<object> }>) => {
  try {
    const { hidden, failed } = await inspectWorkbook(file, sheet.sheetName ?? 'Sheet1', sheet.notFirstSheetMessage);
    const { records, rows, total } = recordsOf(await readCells(file, sheet.sheetName, failed), sheet);
    for (let from = 0, last = false; !last; from += pieceLength) {
      const to = from + pieceLength;
      last = to >= records.length;
      hand({ records: records.slice(from, to), rows: rows.slice(from, to), last, hidden, total });
    }
  } catch (problem) {
    const { message, urgent } = problem as SheetError;
    hand({ problem: message, urgent });
  }
  close();
});
