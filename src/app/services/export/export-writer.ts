import { inject, Injectable } from '@angular/core';
import { Dialogs } from '../dialogs';
import type { ExportJob } from './export.worker';

/** Writes files beside the page, which stays alive however long the table is. */
@Injectable({ providedIn: 'root' })
export class ExportWriter {
  private readonly dialogs = inject(Dialogs);

  /** Shows the loader meanwhile. When the file cannot be written, the user has been told and nothing is delivered. */
  async write(job: ExportJob) {
    await this.dialogs.presentLoader();
    try {
      return await inWorker(job);
    } catch (error) {
      console.error(error);
      await this.dialogs.presentToast('The file could not be written', 'refusal');
      return undefined;
    } finally {
      await this.dialogs.dismissLoader();
    }
  }
}

function inWorker(job: ExportJob) {
  const worker = new Worker(new URL('./export.worker', import.meta.url), { type: 'module' });
  return new Promise<Blob>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<Blob | string>) =>
      data instanceof Blob ? resolve(data) : reject(new Error(data));
    worker.onerror = ({ message }) => reject(new Error(message));
    worker.postMessage(job);
  }).finally(() => worker.terminate());
}
