import type { jsPDF } from 'jspdf';

/** Where the fonts come from: the app's own files in a browser, the packages in a test. */
export interface FontFiles {
  read(file: string): Promise<Uint8Array<ArrayBuffer>>;
  shaper(): Promise<typeof import('harfbuzzjs')>;
}

/** A text ready for the writer, the font that has its letters, and the direction it is read in. */
export interface Lettering {
  text: string;
  font: string;
  direction?: object;
}

interface Script {
  font: string;
  file: string;
  letters: RegExp;
  /** Letters change with their neighbours. */
  shaped?: boolean;
}

/** What the writer's Helvetica can write, which every reader has at hand. */
const western = /^[\s\x20-\x7e\xa0-\xff€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ]*$/;

const indian = ['Bengali', 'Devanagari', 'Gujarati', 'Gurmukhi', 'Kannada', 'Malayalam', 'Oriya', 'Tamil', 'Telugu'];

/** The first script found in a text decides; the last one has Greek, Cyrillic, Arabic, Hebrew and all marked Latin. */
const scripts: Script[] = [
  ...indian.map(name => ({
    font: name,
    file: `noto-sans-${name.toLowerCase()}/400Regular/NotoSans${name}_400Regular.ttf`,
    letters: new RegExp(`\\p{Script=${name}}`, 'u'),
    shaped: true,
  })),
  { font: 'Han', file: 'zcool-xiaowei/400Regular/ZCOOLXiaoWei_400Regular.ttf', letters: /\p{Script=Han}/u },
  { font: 'DejaVu', file: 'DejaVuSans.ttf', letters: /(?:)/ },
];

const scriptOf = (text: string) =>
  western.test(text) ? undefined : scripts.find(({ letters }) => letters.test(text))!;

/** The parts of an embedded font that the writer keeps to itself. */
interface Metadata {
  characterToGlyph(code: number): number;
  cmap: { unicode: { codeMap: Record<number, number> } };
  toUnicode: Record<number, number>;
}

/** Embeds the fonts that the texts need, and tells how to write each of the texts. */
export async function embedFonts(doc: jsPDF, texts: string[], files: FontFiles): Promise<(text: string) => Lettering> {
  const writers = new Map<Script, (text: string) => string>();
  for (const script of new Set(texts.map(scriptOf))) if (script) writers.set(script, await embed(doc, script, files));
  return text => {
    const script = scriptOf(text);
    if (!script) return { font: 'helvetica', text };
    return { font: script.font, text: writers.get(script)!(text), direction: direction(text) };
  };
}

/** Arabic and Hebrew are written from the right: tells the writer to put the letters in the order they are seen. */
const direction = (text: string) => ({
  isInputVisual: false,
  isOutputVisual: true,
  isInputRtl: /^\P{L}*[\p{Script=Arabic}\p{Script=Hebrew}]/u.test(text),
  isOutputRtl: false,
  isSymmetricSwapping: true,
});

async function embed(doc: jsPDF, { font, file, letters, shaped }: Script, files: FontFiles) {
  const bytes = await files.read(file);
  doc.addFileToVFS(file, binaryText(bytes));
  doc.addFont(file, font, 'normal');
  const metadata = doc.setFont(font, 'normal').getFont().metadata as Metadata;

  // The writer drops the rest of a text after a letter that its font lacks.
  const known = (text: string) =>
    Array.from(text.normalize(), letter =>
      /\s/.test(letter) || (letter.length === 1 && metadata.characterToGlyph(letter.charCodeAt(0))) ? letter : '?',
    ).join('');
  if (!shaped) return known;

  const shape = await shaper(bytes, metadata, files);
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
    const places = buffer.getGlyphPositions();
    const glyphs: { letter: number; width: number }[] = [];
    buffer.getGlyphInfos().forEach(({ codepoint: glyph, cluster }, i) => {
      const letter = 0xe000 + glyph;
      if (!cmap.unicode.codeMap[letter]) {
        cmap.unicode.codeMap[letter] = glyph;
        const meaning = word.charCodeAt(cluster);
        Object.defineProperty(toUnicode, glyph, { enumerable: true, get: () => meaning, set: () => undefined });
      }
      // The writer cannot step back. A mark that belongs to the left is written before the letters it goes with.
      const width = places[i].xAdvance;
      let offset = places[i].xOffset;
      let at = glyphs.length;
      while (width === 0 && at > 0 && -offset > glyphs[at - 1].width / 2) offset += glyphs[--at].width;
      glyphs.splice(at, 0, { letter, width });
    });
    return String.fromCharCode(...glyphs.map(({ letter }) => letter));
  };
}

/** The writer wants a file as a text with one letter for each byte. */
function binaryText(bytes: Uint8Array) {
  let text = '';
  for (let i = 0; i < bytes.length; i += 0x8000) text += String.fromCharCode(...bytes.subarray(i, i + 0x8000));
  return text;
}
