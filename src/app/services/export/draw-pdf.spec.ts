// @vitest-environment node
import { readFile } from 'node:fs/promises';
import { inflateSync } from 'node:zlib';
import { extractText } from 'unpdf';
import { expect, it, vi } from 'vitest';
import { drawPdf } from './draw-pdf';
import { ReadFont } from './pdf-fonts';

const readFont = vi.fn<ReadFont>(async file => {
  const folder = file.startsWith('dejavu') ? '' : '@expo-google-fonts/';
  return new Uint8Array(await readFile(`node_modules/${folder}${file}`));
});

/** Creates a PDF with a table. Returns the file, the number of pages and the text of each page. */
async function drawTable(rows: unknown[][], head = ['Plate No', 'Location']) {
  const texts = [{ text: 'Speed report', x: 400, y: 42, size: 15 }];
  const pdf = await drawPdf({ format: 'a4', texts, table: { head, rows, size: 8, top: 70 } }, readFont);
  return { pdf, ...(await extractText(new Uint8Array(pdf.slice(0)))) };
}

it('a PDF repeats the table header on every page and contains all rows', async () => {
  const rows = Array.from({ length: 200 }, (_, i) => [`KA-${i}`, `Stop ${i}`]);
  const { text, totalPages } = await drawTable(rows);
  expect(totalPages).toBeGreaterThan(3);
  expect(text.every(page => page.includes('Plate No'))).toBe(true);
  expect(text.filter(page => page.includes('Speed report'))).toHaveLength(1);
  expect(text.join(' ').match(/KA-\d+ Stop \d+/g)).toEqual(rows.map(row => row.join(' ')));
});

it('a PDF leaves the cells of missing values empty', async () => {
  const { text } = await drawTable([
    ['KA-1', null],
    ['KA-2', undefined],
  ]);
  expect(text[0]).toMatch(/Location\s+KA-1\s+KA-2\s*$/);
});

it.each([
  ['Western letters', 'Café Zürich – 5 € <b>“ok”</b>', 'Café Zürich – 5 € <b>“ok”</b>'],
  ['a normal space in place of a narrow one', '9:05:03\u202fPM', '9:05:03 PM'],
  ['Latin letters with rare accents', 'Ḥāil, Đà Nẵng', 'Ḥāil, Đà Nẵng'],
  ['Cyrillic and Greek', 'Кириллица Ελλάδα', 'Кириллица Ελλάδα'],
  ['"?" in place of a character that no font contains', 'Кафе 🚚 52', 'Кафе ? 52'],
])('a PDF can contain %s', async (_description, location, expectedText) => {
  const { text } = await drawTable([['KA-1', location]]);
  const locationCell = text[0].slice(text[0].indexOf('KA-1') + 'KA-1 '.length).trim();
  expect(locationCell).toBe(expectedText);
});

it('texts in all scripts can be searched and copied in a PDF', async () => {
  const location = 'Road 12, মদ্য র‌্যাব / தமிழ் / 深圳';
  const { pdf } = await drawTable([['KA-1', location]]);
  const streams = Buffer.from(pdf)
    .toString('latin1')
    .matchAll(/FlateDecode[^]*?stream\r?\n([^]*?)\r?\nendstream/g);
  const contents = [...streams].map(([, stream]) => inflateSync(Buffer.from(stream, 'latin1')).toString('latin1'));
  const searchableTexts = contents.join().matchAll(/ActualText <feff(.*?)>/g);
  const decode = (hexText: string) => Buffer.from(hexText, 'hex').swap16().toString('utf16le');
  expect([...searchableTexts].map(([, hexText]) => decode(hexText))).toEqual([location]);
});

it.each([
  ['เชียงใหม่', ['noto-sans-thai']],
  ['서울특별시', ['gowun-dodum']],
  ['深圳市', ['zcool-xiaowei']],
  ['臺北市', ['zcool-xiaowei', 'chocolate-classical-sans']],
  ['ひばりが丘 東京都 トヨタ', ['sawarabi-gothic']],
  ['さいたま 深圳', ['sawarabi-gothic', 'zcool-xiaowei']],
])('a PDF with %s only loads the fonts that it needs', async (location, fonts) => {
  readFont.mockClear();
  const { text } = await drawTable([['KA-1', location]]);
  expect(text[0]).toContain(location);
  expect(readFont.mock.calls.map(([file]) => file.split('/')[0])).toEqual([...fonts, 'dejavu-fonts-ttf']);
});

it('a PDF only embeds the fonts that its texts need', async () => {
  expect((await drawTable([['KA-1', 'Café']])).pdf.byteLength).toBeLessThan(20_000);
});
