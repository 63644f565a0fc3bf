import { SheetError } from './sheet';

/** Far above any real list. Larger files would crash the browser or take forever to read. */
const limits = { xmlLength: 300e6, rows: 300_000, columns: 1000 };

/** A row and a column, counted from 1. */
export type CellPosition = [row: number, column: number];

/**
 * Checks the size of a spreadsheet before it is read, and finds what the library that reads it doesn't report: the number
 * of rows that a filter hides, and the cells whose formulas have failed. With `notFirstSheetMessage`, the sheet must be the
 * first one of the file. An XLSX file is a ZIP archive of XML files.
 */
export async function inspectWorkbook(file: Blob, sheetName: string, notFirstSheetMessage?: string) {
  const archiveFiles = new Map(readArchive(await file.arrayBuffer()));
  const isTooLarge = [...archiveFiles].some(([name, { size }]) => name.endsWith('.xml') && size > limits.xmlLength);
  if (isTooLarge)
    throw new SheetError('This file is too large to be read. Please split it into smaller files.', 'immediately');

  const readText = async (path: string) => (await archiveFiles.get(path)?.text()) ?? '';
  const findTags = async (path: string, name: string) =>
    (await readText(path)).match(new RegExp(`<(\\w+:)?${name}\\b[^>]*>`, 'g')) ?? [];

  const sheets = await findTags('xl/workbook.xml', 'sheet');
  if (notFirstSheetMessage && getAttribute(sheets[0] ?? '', 'name') !== sheetName)
    throw new SheetError(`${notFirstSheetMessage}\nIts first sheet must be named ${sheetName}`, 'immediately');

  // The workbook refers to its sheets by ids, and another file contains their paths.
  const sheet = sheets.find(tag => getAttribute(tag, 'name') === sheetName);
  const relationships = await findTags('xl/_rels/workbook.xml.rels', 'Relationship');
  const relationship = relationships.find(tag => sheet && getAttribute(tag, 'Id') === getAttribute(sheet, '\\w+:id'));
  // Paths are relative to "xl" or start with "/xl".
  const sheetPath = `xl/${getAttribute(relationship ?? '', 'Target')}`.replace(/^xl\/\/xl/, 'xl');
  return inspectCells(await readText(sheetPath));
}

const getAttribute = (tag: string, name: string) => new RegExp(`\\s${name}="([^"]*)"`).exec(tag)?.[1];

/** Matches the start tags of rows and of cells that are not empty. Cells have groups for their column and row. */
const rowOrCellTag = /<(?:\w+:)?(?:row\b[^>]*|c r="([A-Z]+)(\d+)"(?:[^>]*[^/>])?)>/g;

function inspectCells(xml: string) {
  const hiddenRows = new Set<string>();
  const failedCells: CellPosition[] = [];
  let isRowHidden = false;
  for (const [tag, columnLetters, row] of xml.matchAll(rowOrCellTag)) {
    if (!columnLetters) {
      isRowHidden = /\shidden="(1|true)"/.test(tag);
      continue;
    }
    const column = toColumnNumber(columnLetters);
    // A single cell far away would make the table thousands of rows or columns larger.
    if (Number(row) > limits.rows || column > limits.columns)
      throw new SheetError(`Cell ${columnLetters}${row} is far outside the table. Please delete it.`, 'immediately');
    if (isRowHidden) hiddenRows.add(row);
    const hasFailed = tag.includes(' t="e"');
    if (hasFailed) failedCells.push([Number(row), column]);
  }
  return { hiddenRowCount: hiddenRows.size, failedCells };
}

/** Converts "A" to 1, "Z" to 26, "AA" to 27. */
const toColumnNumber = (letters: string) =>
  [...letters].reduce((sum, letter) => 26 * sum + letter.charCodeAt(0) - 64, 0);

interface ArchiveFile {
  /** Uncompressed size in bytes. */
  size: number;
  text(): Promise<string>;
}

/** Reads the directory at the end of a ZIP archive, and yields the path and content of each file. */
function* readArchive(archive: ArrayBuffer): Generator<[string, ArchiveFile]> {
  const view = new DataView(archive);
  const uint32 = (offset: number) => view.getUint32(offset, true);
  const uint16 = (offset: number) => view.getUint16(offset, true);

  const endRecordSignature = 0x06054b50;
  let endRecord = archive.byteLength - 22;
  while (endRecord >= 0 && uint32(endRecord) !== endRecordSignature) endRecord--;
  if (endRecord < 0) return;

  let entry = uint32(endRecord + 16);
  for (let remaining = uint16(endRecord + 10); remaining > 0; remaining--) {
    const isCompressed = uint16(entry + 10) > 0;
    const compressedSize = uint32(entry + 20);
    const size = uint32(entry + 24);
    const localHeader = uint32(entry + 42);
    const text = () => {
      const start = localHeader + 30 + uint16(localHeader + 26) + uint16(localHeader + 28);
      const { body } = new Response(archive.slice(start, start + compressedSize));
      return new Response(isCompressed ? body!.pipeThrough(new DecompressionStream('deflate-raw')) : body).text();
    };
    const pathLength = uint16(entry + 28);
    yield [new TextDecoder().decode(new Uint8Array(archive, entry + 46, pathLength)), { size, text }];
    entry += 46 + pathLength + uint16(entry + 30) + uint16(entry + 32);
  }
}
