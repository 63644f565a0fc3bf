import { inject, Injectable } from '@angular/core';
import { CommonService } from '../common.service';
import type { ExportJob } from './export.worker';

/** Writes files beside the page, which stays alive however long the table is. */
@Injectable({ providedIn: 'root' })
export class ExportWriter {
  private readonly common = inject(CommonService);

  /** Shows the loader meanwhile. When the file cannot be written, the user has been told and nothing is delivered. */
  async write(job: ExportJob) {
    await this.common.presentLoader();
    try {
      return await inWorker(job);
    } catch (error) {
      console.error(error);
      await this.common.presentToast('The file could not be written');
      return undefined;
    } finally {
      await this.common.dismissLoader();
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
