import { inject, Injectable } from '@angular/core';
import { Dialogs } from '../dialogs';
import type { ExportJob } from './export.worker';

/** How long the loader may cover the page, in milliseconds. */
const maxLoaderDuration = 3000;

/** Creates files in a worker, so that the page stays responsive during long exports. */
@Injectable({ providedIn: 'root' })
export class ExportWriter {
  private readonly dialogs = inject(Dialogs);
  private isLoaderShown = false;

  /**
   * Creates a file. The loader covers the page for up to `maxLoaderDuration`. If the file isn't ready by then, a notice
   * replaces the loader, so that the user can continue to work.
   *
   * Returns `undefined` if the file can't be created, after telling the user. Calls while the loader is visible, such
   * as from a double click, are ignored and return `undefined` too.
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
   * Shows the loader until the export finishes, but no longer than `maxLoaderDuration`. Returns `true` if the export
   * has finished by then, even if it failed.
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
