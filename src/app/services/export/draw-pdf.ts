import { jsPDF } from 'jspdf';
import { autoTable } from 'jspdf-autotable';
import { ReadFont, teachScripts } from './pdf-fonts';

/** Places and sizes are in the writer's pixels of 4/3 point, counted from the upper left; type sizes in points. */
export interface PdfDocument {
  format: 'a4' | 'a1';
  texts: { text: string; x: number; y: number; size: number }[];
  /** A PNG as a data address. */
  logo?: { picture: string; x: number; y: number; width: number; height: number };
  /** A missing value leaves its cell empty. */
  table: { head: string[]; rows: unknown[][]; size: number; top: number };
}

/** A landscape document: texts and logo on the first page, and a table that runs over as many as it needs. */
export async function drawPdf({ format, texts, logo, table }: PdfDocument, readFont: ReadFont) {
  const doc = new jsPDF({ orientation: 'landscape', unit: 'px', format, compress: true });
  const body = table.rows.map(row => row.map(value => String(value ?? '')));
  await teachScripts(doc, [...texts.map(({ text }) => text), ...table.head, ...body.flat()], readFont);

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

/** A JPEG as a data address, with its size. */
export interface Picture {
  content: string;
  width: number;
  height: number;
}

/** One page, which the picture fills. */
export function drawPicture({ content, width, height }: Picture) {
  const orientation = width > height ? 'landscape' : 'portrait';
  const doc = new jsPDF({ orientation, unit: 'pt', format: [width, height] });
  return doc.addImage(content, 'JPEG', 0, 0, width, height).output('arraybuffer');
}
