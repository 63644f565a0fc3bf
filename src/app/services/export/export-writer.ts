import { inject, Injectable } from '@angular/core';
import { Dialogs } from '../dialogs';
import type { ExportJob } from './export.worker';

/** How long the loader covers the page, in milliseconds. */
const patience = 3000;

/** Creates files in a worker, so that the page stays responsive during long exports. */
@Injectable({ providedIn: 'root' })
export class ExportWriter {
  private readonly dialogs = inject(Dialogs);
  private isCovered = false;

  /**
   * Creates a file. Shows the loader at first, then a notice, so that the user can continue to work. Returns
   * `undefined` if the file can't be created, which a message explains, or for the second click of a double click.
   */
  async write(job: ExportJob) {
    if (this.isCovered) return undefined;
    this.isCovered = true;
    const written = inWorker(job).catch((error: unknown) => (console.error(error), undefined));
    const isLong = await this.cover(written).finally(() => (this.isCovered = false));
    const notice = isLong ? await this.dialogs.presentNotice('Creating the file …') : undefined;
    const file = await written;
    await notice?.dismiss();
    if (!file) await this.dialogs.presentToast('The file could not be created', 'refusal');
    return file;
  }

  private async cover(written: Promise<unknown>) {
    await this.dialogs.presentLoader();
    const isLong = await Promise.race([written.then(() => false), after(patience)]);
    await this.dialogs.dismissLoader();
    return isLong;
  }
}

const after = (time: number) => new Promise<true>(resolve => setTimeout(resolve, time, true));

function inWorker(job: ExportJob) {
  const worker = new Worker(new URL('./export.worker', import.meta.url), { type: 'module' });
  return new Promise<Blob>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<Blob | string>) =>
      data instanceof Blob ? resolve(data) : reject(new Error(data));
    worker.onerror = ({ message }) => reject(new Error(message));
    worker.postMessage(job);
  }).finally(() => worker.terminate());
}
