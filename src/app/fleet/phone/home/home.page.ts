import { HttpEventType } from '@angular/common/http';
import { Component, ElementRef, inject, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { lastValueFrom, tap } from 'rxjs';
import { environment } from '@env/environment';
import { PageComponent } from '@app/blocks/page/page.component';
import { AjaxService, File_Key } from '@app/services/server/ajax.service';
import { ExportWriter } from '@app/services/export/export-writer';
import { openDocument, saveAndOpen, saveDocument } from '@app/services/phone/files';
import { KeyValueStore } from '@app/services/phone/key-value-store';
import { parseJson } from '@app/services/session/session';

/** Downloads documents, and lists those that were saved on this device. */
@Component({
  selector: 'app-home',
  imports: [IonButton, IonProgressBar, PageComponent],
  templateUrl: './home.page.html',
  styleUrl: './home.page.css',
})
export class HomePage {
  private readonly ajax = inject(AjaxService);
  private readonly store = inject(KeyValueStore);
  private readonly writer = inject(ExportWriter);

  protected readonly pdfUrl = environment.samplePdf;
  /** Addresses, newest first. */
  protected readonly myFiles = signal<string[]>([]);
  protected readonly downloadprogress = signal(0);
  protected readonly isDownloading = signal(false);
  protected readonly failure = signal('');

  private downloadUrl = '';

  private readonly parentdiv = viewChild.required<ElementRef<HTMLElement>>('parentdiv');

  constructor() {
    void this.loadFile();
  }

  private async loadFile() {
    this.myFiles.set(parseJson<string[]>(await this.store.get(File_Key)) ?? []);
  }

  /** Without an address it repeats the last download. */
  protected async downloadFile(url = this.downloadUrl) {
    this.downloadUrl = url;
    this.failure.set('');
    this.isDownloading.set(true);
    try {
      const content = await this.fetch(url);
      const address = await saveDocument(content, url.slice(url.lastIndexOf('/') + 1));
      this.myFiles.update(files => [address, ...files.filter(file => file !== address)]);
      await this.store.set(File_Key, JSON.stringify(this.myFiles()));
      await openDocument(address);
    } catch {
      this.failure.set('The document could not be downloaded.');
    }
    this.downloadprogress.set(0);
    this.isDownloading.set(false);
  }

  private async fetch(url: string) {
    const answer = await lastValueFrom(
      this.ajax.ajaxGetFile(url).pipe(
        tap(event => {
          if (event.type === HttpEventType.DownloadProgress && event.total)
            this.downloadprogress.set(Math.round((100 * event.loaded) / event.total));
        }),
      ),
    );
    if (answer.type !== HttpEventType.Response || !answer.body) throw new Error('No content');
    return answer.body;
  }

  protected open(address: string) {
    return openDocument(address);
  }

  protected async downloadFromHtml() {
    const { toCanvas } = await import('html-to-image');
    const canvas = await toCanvas(this.parentdiv().nativeElement, { backgroundColor: 'white' });
    const { width, height } = canvas;
    const pdf = await this.writer.write({ picture: { content: canvas.toDataURL('image/jpeg', 1), width, height } });
    if (pdf) await saveAndOpen(pdf, 'converteddoc.pdf');
  }

  protected nameOf(address: string) {
    return address.slice(address.lastIndexOf('/') + 1);
  }
}
