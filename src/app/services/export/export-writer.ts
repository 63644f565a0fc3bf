import { inject, Injectable } from '@angular/core';
import { Dialogs } from '../dialogs';
import type { ExportJob } from './export.worker';

/** How long the loader stands before the page, in milliseconds. */
const patience = 3000;

/** Writes files beside the page, which stays alive however long the table is. */
@Injectable({ providedIn: 'root' })
export class ExportWriter {
  private readonly dialogs = inject(Dialogs);
  private isCovered = false;

  /**
   * Shows the loader at first, and from then on a notice beside which people go on working. When the file cannot be
   * written, the user has been told and nothing is delivered. The second half of a double click, which comes before the
   * loader does, delivers nothing either.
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
