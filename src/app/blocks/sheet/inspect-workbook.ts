import { SheetError } from './sheet';

/**
 * These limits are far above the size of any real list. Larger files would crash the browser or take forever to read.
 * `xmlLength` is in bytes.
 */
const limits = { xmlLength: 300e6, rows: 300_000, columns: 1000 };

/** Both numbers start at 1. */
export type CellPosition = [row: number, column: number];

/**
 * Checks a spreadsheet before we read it, and finds what the library that reads it doesn't report: how many non-empty
 * rows are hidden, e.g. by a filter, and which cells contain a failed formula. An XLSX file is a ZIP archive of XML
 * files.
 */
export async function inspectWorkbook(file: Blob, sheetName: string, { mustBeFirstSheet = false } = {}) {
  const archiveFiles = new Map(readArchive(await file.arrayBuffer()));
  checkSize(archiveFiles);

  const readText = async (path: string) => (await archiveFiles.get(path)?.text()) ?? '';
  const findTags = async (path: string, name: string) =>
    (await readText(path)).match(new RegExp(`<(\\w+:)?${name}\\b[^>]*>`, 'g')) ?? [];

  const sheetTags = await findTags('xl/workbook.xml', 'sheet');
  const sheetIndex = sheetTags.findIndex(tag => getAttribute(tag, 'name') === sheetName);
  if (mustBeFirstSheet && sheetIndex !== 0)
    throw new SheetError(`Please Insert Valid Excel File (.xlsx)\nIts first sheet must be named ${sheetName}`, {
      showWhen: 'immediately',
    });

  const relationshipTags = await findTags('xl/_rels/workbook.xml.rels', 'Relationship');
  return inspectCells(await readText(findSheetPath(sheetTags[sheetIndex], relationshipTags)));
}

function checkSize(archiveFiles: ReadonlyMap<string, ArchiveFile>) {
  const isTooLarge = [...archiveFiles].some(([path, { size }]) => path.endsWith('.xml') && size > limits.xmlLength);
  if (isTooLarge)
    throw new SheetError('This file is too large to be read. Please split it into smaller files.', {
      showWhen: 'immediately',
    });
}

/**
 * Returns the path of a sheet in the archive. The workbook gives each sheet an ID, and a separate "relationships" file
 * maps these IDs to paths.
 */
function findSheetPath(sheetTag = '', relationshipTags: string[]) {
  const sheetId = getAttribute(sheetTag, '\\w+:id');
  const relationshipTag = relationshipTags.find(tag => !!sheetId && getAttribute(tag, 'Id') === sheetId) ?? '';
  // Paths are either relative to "xl" or start with "/xl".
  return `xl/${getAttribute(relationshipTag, 'Target')}`.replace(/^xl\/\/xl/, 'xl');
}

const getAttribute = (tag: string, name: string) => new RegExp(`\\s${name}="([^"]*)"`).exec(tag)?.[1];

/**
 * Matches the opening tags of rows and non-empty cells. For a cell, the groups capture its column letters and row
 * number.
 */
const rowOrCellTag = /<(?:\w+:)?(?:row\b[^>]*|c r="([A-Z]+)(\d+)"(?:[^>]*[^/>])?)>/g;

function inspectCells(xml: string) {
  const hiddenRows = new Set<string>();
  const failedCells: CellPosition[] = [];
  let isRowHidden = false;
  for (const [tag, columnLetters, row] of xml.matchAll(rowOrCellTag)) {
    const isRowTag = !columnLetters;
    if (isRowTag) {
      isRowHidden = /\shidden="(1|true)"/.test(tag);
      continue;
    }
    const column = toColumnNumber(columnLetters);
    // A single stray cell could add thousands of empty rows or columns to the table.
    const isFarOutside = Number(row) > limits.rows || column > limits.columns;
    if (isFarOutside)
      throw new SheetError(`Cell ${columnLetters}${row} is far outside the table. Please delete it.`, {
        showWhen: 'immediately',
      });
    if (isRowHidden) hiddenRows.add(row);
    // Cells of the type "e" contain an error.
    const hasFailed = tag.includes(' t="e"');
    if (hasFailed) failedCells.push([Number(row), column]);
  }
  return { hiddenRowCount: hiddenRows.size, failedCells };
}

/** Converts column letters to a number: "A" is 1, "Z" is 26, "AA" is 27. */
function toColumnNumber(letters: string) {
  const codeBeforeA = 'A'.charCodeAt(0) - 1;
  return [...letters].reduce((number, letter) => 26 * number + letter.charCodeAt(0) - codeBeforeA, 0);
}

interface ArchiveFile {
  /** Uncompressed size in bytes. */
  size: number;
  text(): Promise<string>;
}

/** ZIP archives store numbers in little-endian order. */
const littleEndian = true;

/**
 * Yields the path and content of each file in a ZIP archive, based on the directory at the end of the archive. The
 * numbers that we add to offsets are field positions defined by the ZIP format.
 */
function* readArchive(archive: ArrayBuffer): Generator<[path: string, file: ArchiveFile]> {
  const view = new DataView(archive);
  const endRecordOffset = findEndRecord(view);
  const isArchive = endRecordOffset >= 0;
  if (!isArchive) return;

  const fileCount = view.getUint16(endRecordOffset + 10, littleEndian);
  let entryOffset = view.getUint32(endRecordOffset + 16, littleEndian);
  for (let i = 0; i < fileCount; i++) {
    const isCompressed = view.getUint16(entryOffset + 10, littleEndian) > 0;
    const compressedSize = view.getUint32(entryOffset + 20, littleEndian);
    const size = view.getUint32(entryOffset + 24, littleEndian);
    const pathLength = view.getUint16(entryOffset + 28, littleEndian);
    const extraLength = view.getUint16(entryOffset + 30, littleEndian);
    const commentLength = view.getUint16(entryOffset + 32, littleEndian);
    const headerOffset = view.getUint32(entryOffset + 42, littleEndian);
    const path = new TextDecoder().decode(new Uint8Array(archive, entryOffset + 46, pathLength));
    const readText = () => {
      const start = findContentStart(view, headerOffset);
      const content = archive.slice(start, start + compressedSize);
      return isCompressed ? decompress(content) : new Response(content).text();
    };
    yield [path, { size, text: readText }];
    entryOffset += 46 + pathLength + extraLength + commentLength;
  }
}

/**
 * Returns the offset of the "end of central directory" record, which contains the number of files and the position of
 * the directory. The offset is negative if the file is not a ZIP archive.
 */
function findEndRecord(view: DataView) {
  const signature = 0x06054b50;
  // The record is at least 22 bytes long, and longer if the archive has a comment.
  let offset = view.byteLength - 22;
  while (offset >= 0 && view.getUint32(offset, littleEndian) !== signature) offset--;
  return offset;
}

/** Returns the offset of a file's content, which comes right after the file's header. */
function findContentStart(view: DataView, headerOffset: number) {
  const pathLength = view.getUint16(headerOffset + 26, littleEndian);
  const extraLength = view.getUint16(headerOffset + 28, littleEndian);
  return headerOffset + 30 + pathLength + extraLength;
}

function decompress(content: ArrayBuffer) {
  const { body } = new Response(content);
  return new Response(body!.pipeThrough(new DecompressionStream('deflate-raw'))).text();
}
