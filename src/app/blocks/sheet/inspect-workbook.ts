import { SheetError } from './sheet';

/** No honest list comes near these. Beyond them the reader takes the browser down, or goes on for ever. */
const limits = { letters: 300e6, rows: 300_000, columns: 1000 };

/** A row and a column, counted from 1. */
export type CellPosition = [row: number, column: number];

/**
 * Looks a spreadsheet over before it is read. Counts the rows that a filter hides in it, and finds the cells whose
 * formulas have failed, which the reader takes for empty. It is an archive of XML files, which may unfold to any size.
 */
export async function inspectWorkbook(file: Blob, sheet: string, first?: string) {
  const files = new Map(entries(await file.arrayBuffer()));
  if ([...files].some(([name, { size }]) => name.endsWith('.xml') && size > limits.letters))
    throw new SheetError('This file is too large to be read. Please split it into smaller files.', true);

  const text = async (name: string) => (await files.get(name)?.text()) ?? '';
  const tags = async (name: string, tag: string) =>
    (await text(name)).match(new RegExp(`<(\\w+:)?${tag}\\b[^>]*>`, 'g')) ?? [];
  const sheets = await tags('xl/workbook.xml', 'sheet');
  if (first && attribute(sheets[0] ?? '', 'name') !== sheet)
    throw new SheetError(`${first}\nIts first sheet must be named ${sheet}`, true);
  const place = sheets.find(tag => attribute(tag, 'name') === sheet);
  const links = await tags('xl/_rels/workbook.xml.rels', 'Relationship');
  const link = links.find(tag => place && attribute(tag, 'Id') === attribute(place, '\\w+:id'));
  return lookOverCells(await text(`xl/${attribute(link ?? '', 'Target')}`.replace(/^xl\/\/xl/, 'xl')));
}

const attribute = (tag: string, name: string) => new RegExp(`\\s${name}="([^"]*)"`).exec(tag)?.[1];

/** Passes by all cells that hold something. One lone cell far out would make the table reach there. */
function lookOverCells(xml: string) {
  const hidden = new Set<string>();
  const failed: CellPosition[] = [];
  let isHidden = false;
  for (const [tag, letters, row] of xml.matchAll(/<(?:\w+:)?(?:row\b[^>]*|c r="([A-Z]+)(\d+)"(?:[^>]*[^/>])?)>/g)) {
    if (!letters) {
      isHidden = /\shidden="(1|true)"/.test(tag);
      continue;
    }
    const column = numberOf(letters);
    if (Number(row) > limits.rows || column > limits.columns)
      throw new SheetError(`Cell ${letters}${row} is far outside the table. Please delete it.`, true);
    if (isHidden) hidden.add(row);
    if (tag.includes(' t="e"')) failed.push([Number(row), column]);
  }
  return { hidden: hidden.size, failed };
}

const numberOf = (column: string) => [...column].reduce((sum, letter) => 26 * sum + letter.charCodeAt(0) - 64, 0);

interface Entry {
  size: number;
  text(): Promise<string>;
}

/** The files of a ZIP archive, from the directory at its end. */
function* entries(archive: ArrayBuffer): Generator<[string, Entry]> {
  const view = new DataView(archive);
  const long = (at: number) => view.getUint32(at, true);
  const short = (at: number) => view.getUint16(at, true);

  let end = archive.byteLength - 22;
  while (end >= 0 && long(end) !== 0x06054b50) end--;
  if (end < 0) return;
  let at = long(end + 16);
  for (let left = short(end + 10); left > 0; left--) {
    const [isPacked, length, start, size] = [short(at + 10) > 0, long(at + 20), long(at + 42), long(at + 24)];
    const text = () => {
      const from = start + 30 + short(start + 26) + short(start + 28);
      const { body } = new Response(archive.slice(from, from + length));
      return new Response(isPacked ? body!.pipeThrough(new DecompressionStream('deflate-raw')) : body).text();
    };
    yield [new TextDecoder().decode(new Uint8Array(archive, at + 46, short(at + 28))), { size, text }];
    at += 46 + short(at + 28) + short(at + 30) + short(at + 32);
  }
}
