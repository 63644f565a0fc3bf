import { HttpEventType } from '@angular/common/http';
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
  private readonly store = inject(KeyValueStore);
  private readonly writer = inject(ExportWriter);

  protected readonly samplePdf = environment.samplePdf;
  /** URLs, the newest first. */
  protected readonly files = signal<string[]>([]);
  protected readonly progress = signal(0);
  protected readonly isDownloading = signal(false);
  protected readonly failure = signal('');

  private lastUrl = '';

  private readonly list = viewChild.required<ElementRef<HTMLElement>>('list');

  constructor() {
    void this.readFiles();
  }

  private async readFiles() {
    this.files.set(parseJson<string[]>(await this.store.get(File_Key)) ?? []);
  }

  /** Downloads a document. Without a URL, repeats the last download. */
  protected async load(url = this.lastUrl) {
    this.lastUrl = url;
    this.failure.set('');
    this.isDownloading.set(true);
    try {
      const content = await this.fetch(url);
      const address = await saveDocument(content, url.slice(url.lastIndexOf('/') + 1));
      this.files.update(files => [address, ...files.filter(file => file !== address)]);
      await this.store.set(File_Key, JSON.stringify(this.files()));
      await openDocument(address);
    } catch {
      this.failure.set('The document could not be downloaded.');
    }
    this.progress.set(0);
    this.isDownloading.set(false);
  }

  private async fetch(url: string) {
    const response = await lastValueFrom(
      this.server.download(url).pipe(
        tap(event => {
          if (event.type === HttpEventType.DownloadProgress && event.total)
            this.progress.set(Math.round((100 * event.loaded) / event.total));
        }),
      ),
    );
    const content = response.type === HttpEventType.Response && response.body;
    // Reject HTML: proxies and maintenance pages respond to every request with a web page.
    if (!content || content.type.startsWith('text/html')) throw new Error('No document');
    return content;
  }

  protected open(address: string) {
    return openDocument(address);
  }

  protected async saveList() {
    const { toCanvas } = await import('html-to-image');
    const canvas = await toCanvas(this.list().nativeElement, { backgroundColor: 'white' });
    const { width, height } = canvas;
    const pdf = await this.writer.write({ picture: { content: canvas.toDataURL('image/jpeg', 1), width, height } });
    if (pdf) await saveAndOpen(pdf, 'converteddoc.pdf');
  }

  protected nameOf(address: string) {
    return address.slice(address.lastIndexOf('/') + 1);
  }
}
