/*
 * Runs one export job per message outside the page's thread and answers with a Blob, or with a
 * string on failure. `ExportWriter` tells the two apart by type.
 */
import type { PdfDocument, Picture } from './draw-pdf';
import type { SheetDocument } from './draw-sheet';
import type { ReadFont } from './pdf-fonts';

export type ExportJob = { pdf: PdfDocument } | { picture: Picture } | { sheet: SheetDocument };

const readFont: ReadFont = async file => {
  const response = await fetch(new URL(`fonts/${file}`, location.href));
  // `fetch` also resolves for statuses such as 404, whose body would otherwise be returned as font
  // bytes.
  if (!response.ok) throw new Error(`${file} ${response.status}`);
  return new Uint8Array(await response.arrayBuffer());
};

async function createFile(job: ExportJob) {
  if ('sheet' in job) {
    // Importing here means that a job loads only the drawing module it needs.
    const { createExcelFile } = await import('./draw-sheet');
    return createExcelFile(job.sheet);
  }
  const { drawPdf, drawPicture } = await import('./draw-pdf');
  const pdf = 'picture' in job ? drawPicture(job.picture) : await drawPdf(job.pdf, readFont);
  return new Blob([pdf], { type: 'application/pdf' });
}

/** Creates the requested file and responds with it, or with an error message if that fails. */
addEventListener('message', ({ data }: MessageEvent<ExportJob>) => {
  void createFile(data).then(postMessage, (error: unknown) => postMessage(String(error)));
});
