import { jsPDF } from 'jspdf';
import { autoTable } from 'jspdf-autotable';
import { ReadFont, supportAllScripts } from './pdf-fonts';

/**
 * Positions and sizes are in jsPDF's pixels (4/3 of a point), measured from the top left corner. Font sizes (`size`)
 * are in points.
 */
export interface PdfDocument {
  format: 'a4' | 'a1';
  texts: { text: string; x: number; y: number; size: number }[];
  /** A PNG as a data URL. */
  logo?: { picture: string; x: number; y: number; width: number; height: number };
  /** Cells with missing values stay empty. */
  table: { head: string[]; rows: unknown[][]; size: number; top: number };
}

/**
 * Draws a landscape PDF. The texts and the logo are only on the first page, while the table continues on further pages.
 */
export async function drawPdf({ format, texts, logo, table }: PdfDocument, readFont: ReadFont) {
  const doc = new jsPDF({ orientation: 'landscape', unit: 'px', format, compress: true });
  // Newer Java versions write a narrow space before "PM". In its standard fonts, jsPDF would turn that into a gap after
  // each letter.
  const toCellText = (value: unknown) => String(value ?? '').replace(/\p{Zs}/gu, ' ');
  const body = table.rows.map(row => row.map(toCellText));
  await supportAllScripts(doc, [...texts.map(({ text }) => text), ...table.head, ...body.flat()], readFont);

  for (const { text, x, y, size } of texts) {
    const maxWidth = doc.internal.pageSize.getWidth() - x - 30;
    doc.setFontSize(size).text(text, x, y, { maxWidth });
  }
  if (logo) doc.addImage(logo.picture, 'PNG', logo.x, logo.y, logo.width, logo.height);

  autoTable(doc, {
    head: [table.head],
    body,
    theme: 'grid',
    tableWidth: 'auto',
    rowPageBreak: 'avoid',
    margin: { top: table.top },
    styles: { fontSize: table.size },
    headStyles: { fillColor: '#34445c' },
  });
  return doc.output('arraybuffer');
}

/** A JPEG as a data URL, with its dimensions in pixels. */
export interface Picture {
  content: string;
  width: number;
  height: number;
}

/** Creates a PDF with a single page that the picture fills completely. */
export function drawPicture({ content, width, height }: Picture) {
  const orientation = width > height ? 'landscape' : 'portrait';
  const doc = new jsPDF({ orientation, unit: 'pt', format: [width, height] });
  return doc.addImage(content, 'JPEG', 0, 0, width, height).output('arraybuffer');
}
