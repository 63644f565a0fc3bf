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
    throw new SheetError('This file is too large to be read. Please split it into smaller files.', {
      showWhen: 'immediately',
    });

  const readText = async (path: string) => (await archiveFiles.get(path)?.text()) ?? '';
  const findTags = async (path: string, name: string) =>
    (await readText(path)).match(new RegExp(`<(\\w+:)?${name}\\b[^>]*>`, 'g')) ?? [];

  const sheetTags = await findTags('xl/workbook.xml', 'sheet');
  const isFirstSheet = getAttribute(sheetTags.at(0) ?? '', 'name') === sheetName;
  if (notFirstSheetMessage && !isFirstSheet)
    throw new SheetError(`${notFirstSheetMessage}\nIts first sheet must be named ${sheetName}`, {
      showWhen: 'immediately',
    });

  const sheetTag = sheetTags.find(tag => getAttribute(tag, 'name') === sheetName);
  const relationshipTags = await findTags('xl/_rels/workbook.xml.rels', 'Relationship');
  return inspectCells(await readText(findSheetPath(sheetTag, relationshipTags)));
}

/** Returns the path of a sheet. The workbook refers to its sheets by ids, and another file contains their paths. */
function findSheetPath(sheetTag = '', relationshipTags: string[]) {
  const sheetId = getAttribute(sheetTag, '\\w+:id');
  const relationshipTag = relationshipTags.find(tag => !!sheetId && getAttribute(tag, 'Id') === sheetId) ?? '';
  // Paths are relative to "xl" or start with "/xl".
  return `xl/${getAttribute(relationshipTag, 'Target')}`.replace(/^xl\/\/xl/, 'xl');
}

const getAttribute = (tag: string, name: string) => new RegExp(`\\s${name}="([^"]*)"`).exec(tag)?.[1];

/** Matches the start tags of rows and of cells that are not empty. Cells have groups for their column and row. */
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
    // A single cell far away would make the table thousands of rows or columns larger.
    const isFarOutside = Number(row) > limits.rows || column > limits.columns;
    if (isFarOutside)
      throw new SheetError(`Cell ${columnLetters}${row} is far outside the table. Please delete it.`, {
        showWhen: 'immediately',
      });
    if (isRowHidden) hiddenRows.add(row);
    // The type "e" stands for an error.
    const hasFailed = tag.includes(' t="e"');
    if (hasFailed) failedCells.push([Number(row), column]);
  }
  return { hiddenRowCount: hiddenRows.size, failedCells };
}

/** Converts "A" to 1, "Z" to 26, "AA" to 27. */
function toColumnNumber(letters: string) {
  const codeBeforeA = 'A'.charCodeAt(0) - 1;
  return [...letters].reduce((number, letter) => 26 * number + letter.charCodeAt(0) - codeBeforeA, 0);
}

interface ArchiveFile {
  /** Uncompressed size in bytes. */
  size: number;
  text(): Promise<string>;
}

/** Reads the directory at the end of a ZIP archive, and yields the path and content of each file. */
function* readArchive(archive: ArrayBuffer): Generator<[string, ArchiveFile]> {
  // The numbers that are added to offsets are the positions of the fields in the ZIP format.
  const view = new DataView(archive);
  const readUint32 = (offset: number) => view.getUint32(offset, true);
  const readUint16 = (offset: number) => view.getUint16(offset, true);

  const endRecordSignature = 0x06054b50;
  // The record at the end has at least 22 bytes, and more if the archive has a comment.
  let endRecordOffset = archive.byteLength - 22;
  while (endRecordOffset >= 0 && readUint32(endRecordOffset) !== endRecordSignature) endRecordOffset--;
  const isNoArchive = endRecordOffset < 0;
  if (isNoArchive) return;

  let entryOffset = readUint32(endRecordOffset + 16);
  for (let remaining = readUint16(endRecordOffset + 10); remaining > 0; remaining--) {
    const isCompressed = readUint16(entryOffset + 10) > 0;
    const compressedSize = readUint32(entryOffset + 20);
    const size = readUint32(entryOffset + 24);
    const localHeaderOffset = readUint32(entryOffset + 42);
    const readText = () => {
      const localPathLength = readUint16(localHeaderOffset + 26);
      const localExtraLength = readUint16(localHeaderOffset + 28);
      const start = localHeaderOffset + 30 + localPathLength + localExtraLength;
      const { body } = new Response(archive.slice(start, start + compressedSize));
      return new Response(isCompressed ? body!.pipeThrough(new DecompressionStream('deflate-raw')) : body).text();
    };
    const pathLength = readUint16(entryOffset + 28);
    const path = new TextDecoder().decode(new Uint8Array(archive, entryOffset + 46, pathLength));
    yield [path, { size, text: readText }];
    const extraLength = readUint16(entryOffset + 30);
    const commentLength = readUint16(entryOffset + 32);
    entryOffset += 46 + pathLength + extraLength + commentLength;
  }
}
