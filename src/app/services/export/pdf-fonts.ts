import type { jsPDF } from 'jspdf';
import type { Buffer, Font as Shaper } from 'harfbuzzjs';

/** Loads a font file: from the app's server in a browser, from a package in tests. */
export type ReadFont = (file: string) => Promise<Uint8Array<ArrayBuffer>>;

/** Matches texts that jsPDF can write in Helvetica, which doesn't need to be embedded. */
const western = /^[\s\x20-\x7e\xa0-\xff€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ]*$/;

/** Matches scripts that are written from right to left. jsPDF supports these itself. */
const fromTheRight = /[\p{Script=Arabic}\p{Script=Hebrew}]/u;

const notoSans = (name: string) => ({
  name,
  file: `noto-sans-${name.toLowerCase()}/400Regular/NotoSans${name}_400Regular.ttf`,
  letters: new RegExp(`\\p{Script=${name}}`, 'u'),
});
const indian = ['Bengali', 'Devanagari', 'Gujarati', 'Gurmukhi', 'Kannada', 'Malayalam', 'Oriya', 'Tamil', 'Telugu'];

interface Script {
  name: string;
  file: string;
  letters: RegExp;
  /** Letters that show that a document needs this font, if `letters` also contains those of other scripts. */
  sign?: RegExp;
}

/**
 * Fonts that share Han characters are sorted by size. A later one is only loaded for characters that the earlier ones
 * lack. The last font contains Greek, Cyrillic, Arabic, Hebrew and accented Latin letters, and is the fallback for
 * characters that the others lack.
 */
const scripts: Script[] = [
  ...[...indian, 'Thai'].map(notoSans),
  { name: 'Korean', file: 'gowun-dodum/400Regular/GowunDodum_400Regular.ttf', letters: /\p{Script=Hangul}/u },
  {
    name: 'Japanese',
    file: 'sawarabi-gothic/400Regular/SawarabiGothic_400Regular.ttf',
    letters: /[\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Han}]/u,
    sign: /[\p{Script=Hiragana}\p{Script=Katakana}]/u,
  },
  { name: 'Simplified', file: 'zcool-xiaowei/400Regular/ZCOOLXiaoWei_400Regular.ttf', letters: /\p{Script=Han}/u },
  {
    name: 'Traditional',
    file: 'chocolate-classical-sans/400Regular/ChocolateClassicalSans_400Regular.ttf',
    letters: /[\p{Script=Han}\p{Script=Bopomofo}\p{Script=Hiragana}\p{Script=Katakana}]/u,
  },
  { name: 'DejaVu', file: 'dejavu-fonts-ttf/ttf/DejaVuSans.ttf', letters: /(?!)/ },
];

/** Internal data of jsPDF about an embedded font. */
interface Metadata {
  widthOfGlyph(glyph: number): number;
  glyIdsUsed: number[];
  toUnicode: Record<number, number>;
  Unicode: { widths: (number | number[])[] };
}

interface Font {
  /** The name of the font inside the document. */
  id: string;
  letters: RegExp;
  shaper: Shaper;
  /** Font units per thousandth of the font size. */
  unit: number;
  metadata: Metadata;
  /** Glyph → its width in the file. */
  widths: Map<number, number>;
}

/** Glyphs of one font with their positions, in thousandths of the font size. */
interface Run {
  font: Font;
  glyphs: { id: string; step: number; rise: number }[];
  rest: number;
  width: number;
}

/**
 * Extends a jsPDF document so that it measures, wraps and writes texts in any script. Each letter uses a font that
 * contains it, and HarfBuzz selects and positions the glyphs. The original text is added too, for search and copying.
 */
export async function teachScripts(doc: jsPDF, texts: string[], readFont: ReadFont) {
  const foreign = texts.filter(text => !western.test(text));
  if (!foreign.length) return;
  const harfbuzz = await import('harfbuzzjs');
  const fonts: Font[] = [];
  const letters = [...new Set(foreign.join('').normalize())];
  for (const script of scripts) {
    const isNeeded =
      script === scripts.at(-1) ||
      letters.some(
        letter => (script.sign ?? script.letters).test(letter) && !fonts.some(({ shaper }) => hasGlyph(shaper, letter)),
      );
    if (isNeeded) fonts.push(await embed(doc, script, readFont, harfbuzz));
  }

  const words = new Map<string, Run[]>();
  const runsOf = (text: string) =>
    (text.match(/\s+|\S+/g) ?? []).flatMap(word => {
      const runs = words.get(word) ?? split(word, fonts).map(part => shape(part, harfbuzz));
      words.set(word, runs);
      return runs;
    });
  const widthOf = (text: string) => runsOf(text).reduce((sum, run) => sum + run.width, 0) / 1000;

  const isSet = (text: string) => !western.test(text) && !fromTheRight.test(text);
  /** Calls an original method of jsPDF with a text. Uses the fallback font, and "?" for letters that it lacks. */
  const byWriter = <T>(text: string, act: (text: string) => T) => {
    if (western.test(text)) return act(text);
    const { fontName, fontStyle } = doc.getFont();
    const [{ shaper }] = fonts.slice(-1);
    doc.setFont(scripts.at(-1)!.name, 'normal');
    const result = act(
      Array.from(text, letter => (/\s/.test(letter) || hasGlyph(shaper, letter) ? letter : '?')).join(''),
    );
    doc.setFont(fontName, fontStyle);
    return result;
  };

  const { getStringUnitWidth, splitTextToSize, text: write } = doc;
  const { scaleFactor } = doc.internal;

  doc.getStringUnitWidth = (text, options) =>
    isSet(text) ? widthOf(text) : byWriter(text, known => getStringUnitWidth.call(doc, known, options));

  doc.splitTextToSize = (text: string | string[], room: number, options: { fontSize?: number } = {}): string[] =>
    [text].flat().flatMap(part => {
      if (!isSet(part)) return byWriter(part, known => splitTextToSize.call(doc, known, room, options) as string[]);
      const most = (room * scaleFactor) / (options.fontSize ?? doc.getFontSize());
      return part.split(/\r?\n/).flatMap(line => breakLine(line, most, widthOf));
    });

  doc.text = (text, x, y, { maxWidth, ...options } = {}) => {
    const lines = maxWidth
      ? [text].flat().flatMap(line => doc.splitTextToSize(line, maxWidth) as string[])
      : [text].flat();
    const lineHeight = (doc.getFontSize() * doc.getLineHeightFactor()) / scaleFactor;
    lines.forEach((line, i) => {
      const top = y + i * lineHeight;
      if (isSet(line)) draw(doc, line, runsOf(line), x, top);
      else byWriter(line, known => write.call(doc, known, x, top, { ...options, ...directionOf(known) }));
    });
    return doc;
  };
}

/** Returns the options that make jsPDF write the letters of right-to-left texts in visual order. */
const directionOf = (text: string) =>
  fromTheRight.test(text) && {
    isInputVisual: false,
    isOutputVisual: true,
    isInputRtl: /^\P{L}*[\p{Script=Arabic}\p{Script=Hebrew}]/u.test(text),
    isOutputRtl: false,
    isSymmetricSwapping: true,
  };

async function embed(
  doc: jsPDF,
  { name, file, letters }: Script,
  readFont: ReadFont,
  { Blob, Face, Font }: typeof import('harfbuzzjs'),
): Promise<Font> {
  const bytes = await readFont(file);
  doc.addFileToVFS(file, binaryText(bytes));
  doc.addFont(file, name, 'normal');
  const former = doc.getFont();
  const { id, metadata } = doc.setFont(name, 'normal').getFont() as unknown as { id: string; metadata: Metadata };
  doc.setFont(former.fontName, former.fontStyle);
  const face = new Face(new Blob(bytes.buffer));
  return { id, letters, shaper: new Font(face), unit: face.upem / 1000, metadata, widths: new Map() };
}

const hasGlyph = (shaper: Shaper, letter: string) => !!shaper.nominalGlyph(letter.codePointAt(0)!);

/**
 * Splits a word into parts with the same font. Each letter uses a font of its script, preferably one that contains the
 * whole word. Characters without a script, such as digits and joiners, use the font of their neighbours if possible.
 */
function split(word: string, fonts: Font[]) {
  const parts: { font: Font; text: string }[] = [];
  const letters = [...word.normalize()];
  const has = ({ shaper }: Font, letter: string) =>
    /\p{Default_Ignorable_Code_Point}/u.test(letter) || hasGlyph(shaper, letter);
  const whole = fonts.filter(font => letters.every(letter => has(font, letter)));
  for (const letter of letters) {
    const last = parts.at(-1);
    const able = fonts.filter(font => has(font, letter));
    const font =
      [...whole, ...able].find(({ letters }) => letters.test(letter)) ??
      able.find(each => each === last?.font) ??
      able.at(-1);
    const text = font ? letter : '?';
    if (last && (font ?? last.font) === last.font) last.text += text;
    else parts.push({ font: font ?? fonts.at(-1)!, text });
  }
  return parts;
}

function shape(
  { font, text }: { font: Font; text: string },
  { Buffer, BufferFlag, shape }: typeof import('harfbuzzjs'),
): Run {
  const { shaper, unit, metadata, widths } = font;
  const buffer: Buffer = new Buffer();
  buffer.addText(text);
  buffer.guessSegmentProperties();
  buffer.setFlags(BufferFlag.REMOVE_DEFAULT_IGNORABLES);
  shape(shaper, buffer);
  const places = buffer.getGlyphPositions();
  let [pen, width] = [0, 0];
  const glyphs = buffer.getGlyphInfos().map(({ codepoint: glyph, cluster }, i) => {
    if (!widths.has(glyph)) {
      widths.set(glyph, Math.trunc(metadata.widthOfGlyph(glyph)));
      metadata.glyIdsUsed.push(glyph);
      metadata.Unicode.widths.push(glyph, [widths.get(glyph)!]);
      // Map the glyph to a letter, for PDF readers that ignore the original text.
      const meaning = Array.from(text).find(letter => shaper.nominalGlyph(letter.codePointAt(0)!) === glyph);
      metadata.toUnicode[glyph] = (meaning ?? text).charCodeAt(meaning ? 0 : cluster);
    }
    const { xAdvance, xOffset, yOffset } = places[i];
    const step = width + xOffset / unit - pen;
    pen += step + widths.get(glyph)!;
    width += xAdvance / unit;
    return { id: glyph.toString(16).padStart(4, '0'), step, rise: yOffset / unit };
  });
  return { font, glyphs, rest: width - pen, width };
}

/** Wraps a line at spaces. Words that are longer than a line are split between letters. */
function breakLine(line: string, room: number, widthOf: (text: string) => number) {
  const lines = [''];
  const add = (part: string) => {
    const longer = lines.at(-1) + part;
    if (lines.at(-1) && widthOf(longer.trimEnd()) > room) lines.push(part);
    else lines[lines.length - 1] = longer;
  };
  for (const word of line.match(/\S+\s*|\s+/g) ?? []) {
    if (widthOf(word.trimEnd()) <= room) add(word);
    else for (const { segment } of new Intl.Segmenter().segment(word)) add(segment);
  }
  return lines.map(each => each.trimEnd());
}

function draw(doc: jsPDF, text: string, runs: Run[], x: number, y: number) {
  const size = doc.getFontSize();
  const { write, getCoordinateString, getVerticalCoordinateString } = doc.internal as unknown as {
    write(...content: string[]): void;
    getCoordinateString(value: number): string;
    getVerticalCoordinateString(value: number): string;
  };
  const ink = (doc.getTextColor().match(/[\da-f]{2}/gi) ?? []).map(part => (parseInt(part, 16) / 255).toFixed(3));
  const letters = runs.map(({ font, glyphs, rest }) => {
    let rise = 0;
    const shown = glyphs.map(glyph => {
      const lift = glyph.rise === rise ? '' : `]TJ ${((glyph.rise * size) / 1000).toFixed(2)} Ts[`;
      rise = glyph.rise;
      const step = Math.round(glyph.step);
      return `${lift}${step ? -step : ''}<${glyph.id}>`;
    });
    return `/${font.id} ${size} Tf [${shown.join('')}${-Math.round(rest)}]TJ${rise ? ' 0 Ts' : ''}`;
  });
  const meaning = Array.from({ length: text.length }, (_, i) => text.charCodeAt(i).toString(16).padStart(4, '0'));
  write(
    `/Span <</ActualText <feff${meaning.join('')}>>> BDC q BT ${ink.join(' ')} rg`,
    `${getCoordinateString(x)} ${getVerticalCoordinateString(y)} Td ${letters.join(' ')} ET Q EMC`,
  );
}

/** Converts a file to a string with one character per byte, which jsPDF expects. */
function binaryText(bytes: Uint8Array) {
  let text = '';
  for (let i = 0; i < bytes.length; i += 0x8000) text += String.fromCharCode(...bytes.subarray(i, i + 0x8000));
  return text;
}
