import type { PdfDocument, Picture } from './draw-pdf';
import type { SheetDocument } from './draw-sheet';
import type { FontFiles } from './pdf-fonts';

export type ExportJob = { pdf: PdfDocument } | { picture: Picture } | { sheet: SheetDocument };

const address = (file: string) => new URL(`fonts/${file}`, location.href).href;

const fonts: FontFiles = {
  async read(file) {
    const answer = await fetch(address(file));
    if (!answer.ok) throw new Error(`${file} ${answer.status}`);
    return new Uint8Array(await answer.arrayBuffer());
  },
  shaper: () => import(/* @vite-ignore */ address('harfbuzz/index.mjs')),
};

async function write(job: ExportJob) {
  if ('sheet' in job) return (await import('./draw-sheet')).drawSheet(job.sheet);
  const { drawPdf, drawPicture } = await import('./draw-pdf');
  const pdf = 'picture' in job ? drawPicture(job.picture) : await drawPdf(job.pdf, fonts);
  return new Blob([pdf], { type: 'application/pdf' });
}

/** Takes one job and answers with the file, or with the text of what went wrong. */
addEventListener('message', ({ data }: MessageEvent<ExportJob>) => {
  void write(data).then(postMessage, (error: unknown) => postMessage(String(error)));
});
