import { HttpEvent, HttpEventType } from '@angular/common/http';
import { Component, ElementRef, inject, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { lastValueFrom, tap } from 'rxjs';
import { environment } from '@env/environment';
import { PageComponent } from '@app/blocks/page/page.component';
import { Server } from '@app/services/server/server';
import { ExportWriter } from '@app/services/export/export-writer';
import { openDocument, saveAndOpen, saveDocument } from '@app/services/phone/files';
import { File_Key, KeyValueStore } from '@app/services/phone/key-value-store';
import { parseJson } from '@app/services/json';

/** Downloads documents and lists those saved on this device. */
@Component({
  selector: 'app-home',
  imports: [IonButton, IonProgressBar, PageComponent],
  templateUrl: './home.page.html',
  styleUrl: './home.page.css',
})
export class HomePage {
  private readonly server = inject(Server);
  private readonly keyValueStore = inject(KeyValueStore);
  private readonly exportWriter = inject(ExportWriter);

  protected readonly samplePdf = environment.samplePdf;
  /** URLs of the saved files, newest first. */
  protected readonly fileUrls = signal<string[]>([]);
  /** Progress of the current download, in percent. */
  protected readonly progress = signal(0);
  protected readonly isDownloading = signal(false);
  protected readonly errorMessage = signal('');

  private lastDownloadUrl = '';

  private readonly fileList = viewChild.required<ElementRef<HTMLElement>>('fileList');

  constructor() {
    void this.loadFileUrls();
  }

  private async loadFileUrls() {
    const storedUrls = await this.keyValueStore.get(File_Key);
    this.fileUrls.set(parseJson<string[]>(storedUrls) ?? []);
  }

  protected retryDownload() {
    return this.downloadAndOpen(this.lastDownloadUrl);
  }

  /** Downloads a document, saves it on this device and opens it. */
  protected async downloadAndOpen(url: string) {
    this.lastDownloadUrl = url;
    this.errorMessage.set('');
    this.isDownloading.set(true);
    try {
      const content = await this.download(url);
      const fileUrl = await saveDocument(content, getFileName(url));
      this.fileUrls.update(fileUrls => [fileUrl, ...fileUrls.filter(other => other !== fileUrl)]);
      await this.keyValueStore.set(File_Key, JSON.stringify(this.fileUrls()));
      await openDocument(fileUrl);
    } catch {
      this.errorMessage.set('The document could not be downloaded.');
    }
    this.progress.set(0);
    this.isDownloading.set(false);
  }

  private async download(url: string) {
    const events = this.server.download(url).pipe(tap(event => this.updateProgress(event)));
    const response = await lastValueFrom(events);
    const content = response.type === HttpEventType.Response && response.body;
    // Proxies and maintenance servers may respond with an HTML page. Don't mistake that for the document.
    if (!content || content.type.startsWith('text/html')) throw new Error('No document');
    return content;
  }

  private updateProgress(event: HttpEvent<Blob>) {
    if (event.type !== HttpEventType.DownloadProgress || !event.total) return;
    this.progress.set(Math.round((100 * event.loaded) / event.total));
  }

  protected openFile(fileUrl: string) {
    return openDocument(fileUrl);
  }

  /** Saves a picture of the list as a PDF file. */
  protected async saveListAsPdf() {
    const { toCanvas } = await import('html-to-image');
    const canvas = await toCanvas(this.fileList().nativeElement, { backgroundColor: 'white' });
    const { width, height } = canvas;
    const pdf = await this.exportWriter.write({
      picture: { content: canvas.toDataURL('image/jpeg', 1), width, height },
    });
    if (pdf) await saveAndOpen(pdf, 'converteddoc.pdf');
  }

  protected readonly getFileName = getFileName;
}

const getFileName = (url: string) => url.slice(url.lastIndexOf('/') + 1);
