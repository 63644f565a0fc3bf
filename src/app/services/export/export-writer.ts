import { inject, Injectable } from '@angular/core';
import { Dialogs } from '../dialogs';
import type { ExportJob } from './export.worker';

/** How long the loader covers the page, in milliseconds. */
const maxLoaderDuration = 3000;

/** Creates files in a worker, so that the page stays responsive during long exports. */
@Injectable({ providedIn: 'root' })
export class ExportWriter {
  private readonly dialogs = inject(Dialogs);
  private isLoaderShown = false;

  /**
   * Creates a file. Shows the loader at first, then a notice, so that the user can continue to work. If the file can't
   * be created, shows a message and returns `undefined`. A call while the loader is visible, such as by a double click,
   * is ignored and also returns `undefined`.
   */
  async write(job: ExportJob) {
    if (this.isLoaderShown) return undefined;
    this.isLoaderShown = true;
    const pendingFile = createInWorker(job).catch((error: unknown) => {
      console.error(error);
      return undefined;
    });
    const isFinished = await this.showLoaderBriefly(pendingFile).finally(() => (this.isLoaderShown = false));
    const notice = isFinished ? undefined : await this.dialogs.presentNotice('Creating the file …');
    const file = await pendingFile;
    await notice?.dismiss();
    if (!file) await this.dialogs.presentToast('The file could not be created', 'error');
    return file;
  }

  /**
   * Shows the loader until the file is finished, but at most for `maxLoaderDuration`. Returns whether it is finished.
   */
  private async showLoaderBriefly(pendingFile: Promise<unknown>) {
    await this.dialogs.presentLoader();
    const isFinished = await Promise.race([pendingFile.then(() => true), sleep(maxLoaderDuration).then(() => false)]);
    await this.dialogs.dismissLoader();
    return isFinished;
  }
}

const sleep = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds));

function createInWorker(job: ExportJob) {
  const worker = new Worker(new URL('./export.worker', import.meta.url), { type: 'module' });
  return new Promise<Blob>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<Blob | string>) =>
      data instanceof Blob ? resolve(data) : reject(new Error(data));
    worker.onerror = ({ message }) => reject(new Error(message));
    worker.postMessage(job);
  }).finally(() => worker.terminate());
}
