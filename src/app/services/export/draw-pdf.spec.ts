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

async function written(rows: unknown[][], head = ['Plate No', 'Location']) {
  const texts = [{ text: 'Speed report', x: 400, y: 42, size: 15 }];
  const pdf = await drawPdf({ format: 'a4', texts, table: { head, rows, size: 8, top: 70 } }, readFont);
  return { pdf, ...(await extractText(new Uint8Array(pdf.slice(0)))) };
}

it('a PDF repeats the table header on every page and contains all rows', async () => {
  const rows = Array.from({ length: 200 }, (_, i) => [`KA-${i}`, `Stop ${i}`]);
  const { text, totalPages } = await written(rows);
  expect(totalPages).toBeGreaterThan(3);
  expect(text.every(page => page.includes('Plate No'))).toBe(true);
  expect(text.filter(page => page.includes('Speed report'))).toHaveLength(1);
  expect(text.join(' ').match(/KA-\d+ Stop \d+/g)).toEqual(rows.map(row => row.join(' ')));
});

it('a PDF leaves the cells of missing values empty', async () => {
  const { text } = await written([
    ['KA-1', null],
    ['KA-2', undefined],
  ]);
  expect(text[0]).toMatch(/Location\s+KA-1\s+KA-2\s*$/);
});

it.each([
  ['Western', 'Café Zürich – 5 € <b>“ok”</b>', 'Café Zürich – 5 € <b>“ok”</b>'],
  ['marked Latin', 'Ḥāil, Đà Nẵng', 'Ḥāil, Đà Nẵng'],
  ['Cyrillic and Greek', 'Кириллица Ελλάδα', 'Кириллица Ελλάδα'],
  ['a letter without a font', 'Кафе 🚚 52', 'Кафе ? 52'],
])('writes %s', async (_, name, read) => {
  const { text } = await written([['KA-1', name]]);
  const cell = text[0].slice(text[0].indexOf('KA-1') + 5).trim();
  expect(cell).toBe(read);
});

it('texts in all scripts can be searched and copied in a PDF', async () => {
  const name = 'Road 12, মদ্য র‌্যাব / தமிழ் / 深圳';
  const { pdf } = await written([['KA-1', name]]);
  const streams = Buffer.from(pdf)
    .toString('latin1')
    .matchAll(/FlateDecode[^]*?stream\r?\n([^]*?)\r?\nendstream/g);
  const content = [...streams].map(([, stream]) => inflateSync(Buffer.from(stream, 'latin1')).toString('latin1'));
  const meanings = content.join().matchAll(/ActualText <feff(.*?)>/g);
  expect([...meanings].map(([, letters]) => Buffer.from(letters, 'hex').swap16().toString('utf16le'))).toEqual([name]);
});

it.each([
  ['เชียงใหม่', ['noto-sans-thai']],
  ['서울특별시', ['gowun-dodum']],
  ['深圳市', ['zcool-xiaowei']],
  ['臺北市', ['zcool-xiaowei', 'chocolate-classical-sans']],
  ['ひばりが丘 東京都 トヨタ', ['sawarabi-gothic']],
  ['さいたま 深圳', ['sawarabi-gothic', 'zcool-xiaowei']],
])('writes %s, and fetches no font that it can do without', async (name, fonts) => {
  readFont.mockClear();
  expect((await written([['KA-1', name]])).text[0]).toContain(name);
  expect(readFont.mock.calls.map(([file]) => file.split('/')[0])).toEqual([...fonts, 'dejavu-fonts-ttf']);
});

it('a PDF only embeds the fonts that its texts need', async () => {
  expect((await written([['KA-1', 'Café']])).pdf.byteLength).toBeLessThan(20_000);
});
