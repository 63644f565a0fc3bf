import type { jsPDF } from 'jspdf';

/** Where the fonts come from: the app's own files in a browser, the packages in a test. */
export interface FontFiles {
  read(file: string): Promise<Uint8Array<ArrayBuffer>>;
  shaper(): Promise<typeof import('harfbuzzjs')>;
}

/** A text ready for the writer, and the font that has its letters. */
export interface Lettering {
  text: string;
  font: string;
}

/** What the writer's Helvetica can write, which every reader has at hand. */
const western = /^[\s\x20-\x7e\xa0-\xff€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ]*$/;

/** Letters of these scripts change with their neighbours; each script has a font of its own. */
const shapedScripts = [
  'Bengali',
  'Devanagari',
  'Gujarati',
  'Gurmukhi',
  'Kannada',
  'Malayalam',
  'Oriya',
  'Tamil',
  'Telugu',
].map(script => ({ script, letters: new RegExp(`\\p{Script=${script}}`, 'u') }));

/** Latin with all its marks, Greek, Cyrillic, Arabic, Hebrew and more. */
const wideFont = 'DejaVuSans';

const fontOf = (text: string) =>
  western.test(text) ? 'helvetica' : (shapedScripts.find(({ letters }) => letters.test(text))?.script ?? wideFont);

/** The parts of an embedded font that the writer keeps to itself. */
interface Metadata {
  characterToGlyph(code: number): number;
  cmap: { unicode: { codeMap: Record<number, number> } };
  toUnicode: Record<number, number>;
}

/** Embeds the fonts that the texts need, and tells how to write each of the texts. */
export async function embedFonts(doc: jsPDF, texts: string[], files: FontFiles): Promise<(text: string) => Lettering> {
  const writers = new Map<string, (text: string) => string>();
  for (const font of new Set(texts.map(fontOf))) {
    if (font !== 'helvetica') writers.set(font, await embed(doc, font, files));
  }
  return text => {
    const font = fontOf(text);
    return { font, text: writers.get(font)?.(text) ?? text };
  };
}

async function embed(doc: jsPDF, font: string, files: FontFiles) {
  const file =
    font === wideFont ? `${font}.ttf` : `noto-sans-${font.toLowerCase()}/400Regular/NotoSans${font}_400Regular.ttf`;
  const bytes = await files.read(file);
  doc.addFileToVFS(file, binaryText(bytes));
  doc.addFont(file, font, 'normal');
  const metadata = doc.getFont(font).metadata as Metadata;

  // The writer drops the rest of a text after a letter that its font lacks.
  const known = (text: string) =>
    Array.from(text.normalize(), letter =>
      /\s/.test(letter) || (letter.length === 1 && metadata.characterToGlyph(letter.charCodeAt(0))) ? letter : '?',
    ).join('');
  if (font === wideFont) return known;

  const shape = await shaper(bytes, metadata, files);
  const { letters } = shapedScripts.find(({ script }) => script === font)!;
  const words = new Map<string, string>();
  return (text: string) =>
    known(text).replace(/\S+/g, word => {
      if (!letters.test(word)) return word;
      if (!words.has(word)) words.set(word, shape(word));
      return words.get(word)!;
    });
}

/**
 * The writer takes letters, a shaped word is a list of the font's glyphs: so each glyph gets a letter of the
 * private range. Readers that search or copy are told the letter it stands for.
 */
async function shaper(bytes: Uint8Array<ArrayBuffer>, { cmap, toUnicode }: Metadata, files: FontFiles) {
  const { Blob, Buffer, Face, Font, shape } = await files.shaper();
  const font = new Font(new Face(new Blob(bytes.buffer)));
  return (word: string) => {
    const buffer = new Buffer();
    buffer.addText(word);
    buffer.guessSegmentProperties();
    shape(font, buffer);
    const glyphs = buffer.getGlyphInfos().map(({ codepoint: glyph, cluster }) => {
      const letter = 0xe000 + glyph;
      if (!cmap.unicode.codeMap[letter]) {
        cmap.unicode.codeMap[letter] = glyph;
        const meaning = word.charCodeAt(cluster);
        Object.defineProperty(toUnicode, glyph, { enumerable: true, get: () => meaning, set: () => undefined });
      }
      return letter;
    });
    return String.fromCharCode(...glyphs);
  };
}

/** The writer wants a file as a text with one letter for each byte. */
function binaryText(bytes: Uint8Array) {
  let text = '';
  for (let i = 0; i < bytes.length; i += 0x8000) text += String.fromCharCode(...bytes.subarray(i, i + 0x8000));
  return text;
}
