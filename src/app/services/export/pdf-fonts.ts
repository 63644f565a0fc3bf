import type { jsPDF } from 'jspdf';
import type { Font as Shaper } from 'harfbuzzjs';

type HarfBuzz = typeof import('harfbuzzjs');

/** Loads a font file. The app fetches it, while tests read it from `node_modules`. */
export type ReadFont = (file: string) => Promise<Uint8Array<ArrayBuffer>>;

/** Matches text that jsPDF can write in Helvetica, a font that doesn't need to be embedded. */
const western = /^[\s\x20-\x7e\xa0-\xff€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ]*$/;

/** Matches Arabic and Hebrew letters. jsPDF can lay out these right-to-left scripts by itself. */
const rightToLeft = /[\p{Script=Arabic}\p{Script=Hebrew}]/u;

const toNotoSansScript = (name: string) => ({
  name,
  file: `noto-sans-${name.toLowerCase()}/400Regular/NotoSans${name}_400Regular.ttf`,
  letterPattern: new RegExp(`\\p{Script=${name}}`, 'u'),
});
const indianScripts = [
  'Bengali',
  'Devanagari',
  'Gujarati',
  'Gurmukhi',
  'Kannada',
  'Malayalam',
  'Oriya',
  'Tamil',
  'Telugu',
];

interface Script {
  name: string;
  file: string;
  letterPattern: RegExp;
  /**
   * Matches letters that only this script has. If set, we only load the font if a text contains one of these letters,
   * because `letterPattern` also matches letters that other scripts use.
   */
  distinctiveLetterPattern?: RegExp;
}

/**
 * The order matters, because a font is only loaded for letters that the fonts before it lack. Fonts that share Han
 * characters are sorted by size, so that we load the smallest ones first.
 *
 * The last font is the fallback for characters that all others lack. It covers Greek, Cyrillic, Arabic, Hebrew and
 * accented Latin letters.
 */
const scripts: Script[] = [
  ...[...indianScripts, 'Thai'].map(toNotoSansScript),
  { name: 'Korean', file: 'gowun-dodum/400Regular/GowunDodum_400Regular.ttf', letterPattern: /\p{Script=Hangul}/u },
  {
    name: 'Japanese',
    file: 'sawarabi-gothic/400Regular/SawarabiGothic_400Regular.ttf',
    letterPattern: /[\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Han}]/u,
    distinctiveLetterPattern: /[\p{Script=Hiragana}\p{Script=Katakana}]/u,
  },
  {
    name: 'Simplified',
    file: 'zcool-xiaowei/400Regular/ZCOOLXiaoWei_400Regular.ttf',
    letterPattern: /\p{Script=Han}/u,
  },
  {
    name: 'Traditional',
    file: 'chocolate-classical-sans/400Regular/ChocolateClassicalSans_400Regular.ttf',
    letterPattern: /[\p{Script=Han}\p{Script=Bopomofo}\p{Script=Hiragana}\p{Script=Katakana}]/u,
  },
  { name: 'DejaVu', file: 'dejavu-fonts-ttf/ttf/DejaVuSans.ttf', letterPattern: /(?!)/ },
];

/** jsPDF's internal data about an embedded font. */
interface Metadata {
  widthOfGlyph(glyph: number): number;
  glyIdsUsed: number[];
  toUnicode: Record<number, number>;
  Unicode: { widths: (number | number[])[] };
}

interface EmbeddedFont {
  /** The font's name in jsPDF. */
  name: string;
  /** The font's name in the PDF file. */
  id: string;
  letterPattern: RegExp;
  shaper: Shaper;
  /** Divide by this to convert font units to thousandths of the font size. */
  fontUnitsPerThousandthEm: number;
  metadata: Metadata;
  /** Widths of the glyphs that `addGlyphToFont` has added, in thousandths of the font size. Keyed by glyph number. */
  glyphWidths: Map<number, number>;
}

/** A piece of text in a single font. All distances are in thousandths of the font size. */
interface Run {
  font: EmbeddedFont;
  /** `gap` is the space before the glyph, and `rise` its distance above the baseline. */
  glyphs: { id: string; gap: number; rise: number }[];
  /** Space after the last glyph. */
  trailingGap: number;
  width: number;
}

/**
 * Patches a jsPDF document so that it can measure, wrap and write text in scripts that jsPDF doesn't support. We pick a
 * font for each letter, and HarfBuzz selects and positions the glyphs. The PDF also contains the original text, so that
 * users can search and copy it.
 *
 * Apart from the fallback font, we only embed the fonts that `texts` need, so pass everything that you're going to
 * write.
 */
export async function supportAllScripts(doc: jsPDF, texts: string[], readFont: ReadFont) {
  const nonWesternTexts = texts.filter(text => !western.test(text));
  if (!nonWesternTexts.length) return;
  const harfbuzz = await import('harfbuzzjs');
  const fonts = await embedFonts(doc, nonWesternTexts, readFont, harfbuzz);
  const fallbackFont = fonts.at(-1)!;
  const { shapeText, measureWidth } = createTextShaper(fonts, harfbuzz);
  const { scaleFactor } = doc.internal;

  // jsPDF can lay out Western and right-to-left text by itself.
  const needsShaping = (text: string) => !western.test(text) && !rightToLeft.test(text);
  const { getStringUnitWidth, splitTextToSize, text: writeText } = doc;
  const callOriginal = <T>(text: string, method: (supportedText: string) => T) =>
    western.test(text) ? method(text) : callWithFallbackFont(doc, fallbackFont, text, method);

  doc.getStringUnitWidth = (text, options) =>
    needsShaping(text)
      ? measureWidth(text)
      : callOriginal(text, supportedText => getStringUnitWidth.call(doc, supportedText, options));

  doc.splitTextToSize = (text: string | string[], maxWidth: number, options: { fontSize?: number } = {}): string[] =>
    [text].flat().flatMap(part => {
      if (!needsShaping(part)) {
        return callOriginal(
          part,
          supportedText => splitTextToSize.call(doc, supportedText, maxWidth, options) as string[],
        );
      }
      const maxUnitWidth = (maxWidth * scaleFactor) / (options.fontSize ?? doc.getFontSize());
      return part.split(/\r?\n/).flatMap(line => wrapLine(line, maxUnitWidth, measureWidth));
    });

  doc.text = (text, x, y, { maxWidth, ...options } = {}) => {
    const lines = maxWidth
      ? [text].flat().flatMap(line => doc.splitTextToSize(line, maxWidth) as string[])
      : [text].flat();
    const lineHeight = (doc.getFontSize() * doc.getLineHeightFactor()) / scaleFactor;
    lines.forEach((line, i) => {
      const lineY = y + i * lineHeight;
      if (needsShaping(line)) {
        drawRuns(doc, line, shapeText(line), x, lineY);
        return;
      }
      callOriginal(line, supportedText =>
        writeText.call(doc, supportedText, x, lineY, { ...options, ...getDirectionOptions(supportedText) }),
      );
    });
    return doc;
  };
}

/**
 * Returns functions that convert text to runs and measure it. The runs of each word are cached, so a word is only
 * shaped once.
 */
function createTextShaper(fonts: EmbeddedFont[], harfbuzz: HarfBuzz) {
  const runsByWord = new Map<string, Run[]>();
  const shapeWord = (word: string) => {
    let runs = runsByWord.get(word);
    if (!runs) {
      runs = splitByFont(word, fonts).map(part => shapePart(part, harfbuzz));
      runsByWord.set(word, runs);
    }
    return runs;
  };
  const shapeText = (text: string) => (text.match(/\s+|\S+/g) ?? []).flatMap(shapeWord);
  /** Returns the width as a multiple of the font size, like jsPDF's `getStringUnitWidth`. */
  const measureWidth = (text: string) => shapeText(text).reduce((sum, run) => sum + run.width, 0) / 1000;
  return { shapeText, measureWidth };
}

/**
 * Calls a jsPDF method with the fallback font selected, then restores the previous font. Letters that the fallback font
 * lacks become "?".
 */
function callWithFallbackFont<T>(
  doc: jsPDF,
  { name, shaper }: EmbeddedFont,
  text: string,
  method: (supportedText: string) => T,
) {
  const isSupported = (letter: string) => /\s/.test(letter) || hasGlyph(shaper, letter);
  const supportedText = Array.from(text, letter => (isSupported(letter) ? letter : '?')).join('');
  const { fontName, fontStyle } = doc.getFont();
  doc.setFont(name, 'normal');
  const result = method(supportedText);
  doc.setFont(fontName, fontStyle);
  return result;
}

/** Embeds the fonts that the texts need. The last one is always the fallback font. */
async function embedFonts(doc: jsPDF, texts: string[], readFont: ReadFont, harfbuzz: HarfBuzz) {
  const letters = [...new Set(texts.join('').normalize())];
  const fonts: EmbeddedFont[] = [];
  for (const script of scripts) {
    const isFallback = script === scripts.at(-1);
    const isMissing = (letter: string) => !fonts.some(({ shaper }) => hasGlyph(shaper, letter));
    const isNeeded = letters.some(
      letter => (script.distinctiveLetterPattern ?? script.letterPattern).test(letter) && isMissing(letter),
    );
    if (isFallback || isNeeded) fonts.push(await embedFont(doc, script, readFont, harfbuzz));
  }
  return fonts;
}

/** Returns the options that make jsPDF put right-to-left text into visual order. */
const getDirectionOptions = (text: string) =>
  rightToLeft.test(text)
    ? {
        isInputVisual: false,
        isOutputVisual: true,
        isInputRtl: /^\P{L}*[\p{Script=Arabic}\p{Script=Hebrew}]/u.test(text),
        isOutputRtl: false,
        isSymmetricSwapping: true,
      }
    : {};

async function embedFont(
  doc: jsPDF,
  { name, file, letterPattern }: Script,
  readFont: ReadFont,
  harfbuzz: HarfBuzz,
): Promise<EmbeddedFont> {
  const bytes = await readFont(file);
  doc.addFileToVFS(file, toBinaryString(bytes));
  doc.addFont(file, name, 'normal');
  const previousFont = doc.getFont();
  const { id, metadata } = doc.setFont(name, 'normal').getFont() as unknown as { id: string; metadata: Metadata };
  doc.setFont(previousFont.fontName, previousFont.fontStyle);
  const face = new harfbuzz.Face(new harfbuzz.Blob(bytes.buffer));
  const shaper = new harfbuzz.Font(face);
  return {
    name,
    id,
    letterPattern,
    shaper,
    fontUnitsPerThousandthEm: face.upem / 1000,
    metadata,
    glyphWidths: new Map(),
  };
}

const hasGlyph = (shaper: Shaper, letter: string) => !!shaper.nominalGlyph(letter.codePointAt(0)!);

const canDraw = ({ shaper }: EmbeddedFont, letter: string) =>
  /\p{Default_Ignorable_Code_Point}/u.test(letter) || hasGlyph(shaper, letter);

/** Splits a word into parts that each use a single font. Letters that none of the fonts contain become "?". */
function splitByFont(word: string, fonts: EmbeddedFont[]) {
  const parts: { font: EmbeddedFont; text: string }[] = [];
  const fallbackFont = fonts.at(-1)!;
  const letters = [...word.normalize()];
  const fontsForWord = fonts.filter(font => letters.every(letter => canDraw(font, letter)));
  for (const letter of letters) {
    const previousPart = parts.at(-1);
    const fontsForLetter = fonts.filter(font => canDraw(font, letter));
    const supportingFont = chooseFont(letter, fontsForWord, fontsForLetter, previousPart?.font);
    const text = supportingFont ? letter : '?';
    const font = supportingFont ?? previousPart?.font ?? fallbackFont;
    if (previousPart?.font === font) previousPart.text += text;
    else parts.push({ font, text });
  }
  return parts;
}

/**
 * Picks a font for the letter's script, preferably one that contains the whole word. Other characters, such as digits,
 * joiners and Latin letters, use the same font as the previous letter if possible. Returns `undefined` if none of the
 * fonts contain the letter.
 */
function chooseFont(
  letter: string,
  fontsForWord: EmbeddedFont[],
  fontsForLetter: EmbeddedFont[],
  previousFont?: EmbeddedFont,
) {
  const fontOfScript = [...fontsForWord, ...fontsForLetter].find(({ letterPattern }) => letterPattern.test(letter));
  if (fontOfScript) return fontOfScript;
  const canUsePreviousFont = previousFont && fontsForLetter.includes(previousFont);
  return canUsePreviousFont ? previousFont : fontsForLetter.at(-1);
}

/** Converts text to positioned glyphs, and adds new glyphs to the font in the document. */
function shapePart({ font, text }: { font: EmbeddedFont; text: string }, harfbuzz: HarfBuzz): Run {
  const { fontUnitsPerThousandthEm } = font;
  const buffer = new harfbuzz.Buffer();
  buffer.addText(text);
  buffer.guessSegmentProperties();
  buffer.setFlags(harfbuzz.BufferFlag.REMOVE_DEFAULT_IGNORABLES);
  harfbuzz.shape(font.shaper, buffer);

  const positions = buffer.getGlyphPositions();
  /** Where the previous glyph ends, based on the glyph widths in the PDF. */
  let pdfX = 0;
  /**
   * Where HarfBuzz puts the next glyph, not counting the glyph's own offset. Its `gap` bridges the distance from
   * `pdfX`.
   */
  let shapedX = 0;
  const glyphs = buffer.getGlyphInfos().map(({ codepoint: glyph, cluster }, i) => {
    const { xAdvance, xOffset, yOffset } = positions[i];
    if (!font.glyphWidths.has(glyph)) addGlyphToFont(font, glyph, text, cluster);
    const gap = shapedX + xOffset / fontUnitsPerThousandthEm - pdfX;
    pdfX += gap + font.glyphWidths.get(glyph)!;
    shapedX += xAdvance / fontUnitsPerThousandthEm;
    return { id: toHexCode(glyph), gap, rise: yOffset / fontUnitsPerThousandthEm };
  });
  return { font, glyphs, trailingGap: shapedX - pdfX, width: shapedX };
}

/** Adds a glyph to the font in the document. `cluster` is the index of the glyph's first letter in `text`. */
function addGlyphToFont(font: EmbeddedFont, glyph: number, text: string, cluster: number) {
  const { shaper, metadata, glyphWidths } = font;
  const width = Math.trunc(metadata.widthOfGlyph(glyph));
  glyphWidths.set(glyph, width);
  metadata.glyIdsUsed.push(glyph);
  metadata.Unicode.widths.push(glyph, [width]);
  // Map the glyph to a letter, for PDF readers that ignore the original text that we add in `drawRuns`.
  const matchingLetter = Array.from(text).find(letter => shaper.nominalGlyph(letter.codePointAt(0)!) === glyph);
  metadata.toUnicode[glyph] = matchingLetter ? matchingLetter.charCodeAt(0) : text.charCodeAt(cluster);
}

/** Wraps a line at spaces. Words that don't fit on a line of their own are split between letters. */
function wrapLine(line: string, maxWidth: number, measureWidth: (text: string) => number) {
  const lines = [''];
  const append = (part: string) => {
    const lastLine = lines.at(-1)!;
    const extendedLine = lastLine + part;
    if (lastLine && measureWidth(extendedLine.trimEnd()) > maxWidth) lines.push(part);
    else lines[lines.length - 1] = extendedLine;
  };
  for (const word of line.match(/\S+\s*|\s+/g) ?? []) {
    if (measureWidth(word.trimEnd()) <= maxWidth) append(word);
    else for (const { segment } of new Intl.Segmenter().segment(word)) append(segment);
  }
  return lines.map(wrappedLine => wrappedLine.trimEnd());
}

/** Writes a line as raw PDF operators, because jsPDF has no method for positioning glyphs. */
function drawRuns(doc: jsPDF, text: string, runs: Run[], x: number, y: number) {
  const fontSize = doc.getFontSize();
  const { write, getCoordinateString, getVerticalCoordinateString } = doc.internal as unknown as {
    write(...content: string[]): void;
    getCoordinateString(value: number): string;
    getVerticalCoordinateString(value: number): string;
  };
  const hexChannels = doc.getTextColor().match(/[\da-f]{2}/gi) ?? [];
  const colour = hexChannels.map(channel => (parseInt(channel, 16) / 255).toFixed(3)).join(' ');
  const position = `${getCoordinateString(x)} ${getVerticalCoordinateString(y)}`;
  const runOperators = runs.map(run => buildRunOperators(run, fontSize)).join(' ');
  const originalText = Array.from({ length: text.length }, (_, i) => toHexCode(text.charCodeAt(i))).join('');
  write(`/Span <</ActualText <feff${originalText}>>> BDC q BT ${colour} rg`, `${position} Td ${runOperators} ET Q EMC`);
}

/**
 * Returns the PDF operators for a run: `Tf` sets the font, `TJ` writes a list of glyphs and gaps, `Ts` sets the rise.
 */
function buildRunOperators({ font, glyphs, trailingGap }: Run, fontSize: number) {
  let currentRise = 0;
  const glyphList = glyphs.map(({ id, gap, rise }) => {
    // Start a new list whenever the rise changes, because a rise applies to a whole list.
    const changeRise = rise === currentRise ? '' : `]TJ ${((rise * fontSize) / 1000).toFixed(2)} Ts[`;
    currentRise = rise;
    // In these lists, positive numbers move the next glyph to the left.
    const roundedGap = Math.round(gap);
    return `${changeRise}${roundedGap ? -roundedGap : ''}<${id}>`;
  });
  const resetRise = currentRise ? ' 0 Ts' : '';
  return `/${font.id} ${fontSize} Tf [${glyphList.join('')}${-Math.round(trailingGap)}]TJ${resetRise}`;
}

const toHexCode = (code: number) => code.toString(16).padStart(4, '0');

/** Converts a file to a string with one character per byte, the format that jsPDF expects. */
function toBinaryString(bytes: Uint8Array) {
  let text = '';
  for (let i = 0; i < bytes.length; i += 0x8000) text += String.fromCharCode(...bytes.subarray(i, i + 0x8000));
  return text;
}
