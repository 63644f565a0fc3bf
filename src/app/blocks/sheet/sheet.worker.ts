import { inspectWorkbook } from './inspect-workbook';
import { readCells } from './read-cells';
import type { WorkerMessage } from './read-in-background';
import { parseRecords, Sheet, SheetError } from './sheet';

const recordsPerMessage = 1000;
const send = (message: WorkerMessage<object>) => postMessage(message);

addEventListener('message', async ({ data: { file, sheet } }: MessageEvent<{ file: File; sheet: Sheet<object> }>) => {
  try {
    const { sheetName, mustBeFirstSheet } = sheet;
    const { hiddenRowCount, failedCells } = await inspectWorkbook(file, sheetName ?? 'Sheet1', { mustBeFirstSheet });
    const cells = await readCells(file, sheetName, failedCells);
    const { records, rowNumbers, totalRowNumber } = parseRecords(cells, sheet);
    // Send at least one message, even if there are no records, so that the page knows we've finished reading.
    const messageCount = Math.max(1, Math.ceil(records.length / recordsPerMessage));
    for (let i = 0; i < messageCount; i++) {
      const start = i * recordsPerMessage;
      const end = start + recordsPerMessage;
      send({
        records: records.slice(start, end),
        rowNumbers: rowNumbers.slice(start, end),
        isLast: i === messageCount - 1,
        hiddenRowCount,
        totalRowNumber,
      });
    }
  } catch (error) {
    const { message, showWhen } = error as SheetError;
    send({ errorMessage: message, showWhen });
  }
  close();
});
