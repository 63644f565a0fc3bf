import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { edition } from '@env/editions';
import { saveAndOpen } from '../phone/files';
import { Session } from '../session/session';
import type { PdfDocument } from './draw-pdf';
import { ExportWriter } from './export-writer';
import { PdfLogoService } from './pdf-logo.service';
import fleetManagement from './pictures/fms.png';

@Injectable({ providedIn: 'root' })
export class PdfExport {
  private readonly logos = inject(PdfLogoService);
  private readonly session = inject(Session);
  private readonly writer = inject(ExportWriter);

  async createPdf(head: string[], rows: unknown[][], myPlatform: string, pdfName: string) {
    const logo = edition().logo === 'edition' ? fleetManagement : this.companyLogo();
    const content = await this.writer.write({ pdf: report(pdfName, 15, head, rows, 8, logo) });
    // Callers treat tablets as desktops, but the app on a tablet saves files like a phone.
    const isDownload = myPlatform === 'desktop' && !Capacitor.isNativePlatform();
    const name = isDownload ? pdfName : `${pdfName} ${new Date().toDateString()}.pdf`;
    if (content) await saveAndOpen(content, name);
  }

  async downloadPdfReports(head: string[], pdfdatas: unknown[][], name: string) {
    const content = await this.writer.write({ pdf: report('Reports', 25, head, pdfdatas, 10, this.companyLogo()) });
    if (content) await saveAndOpen(content, name);
  }

  /** Saves and opens a document that is passed as a data URL. */
  async downloadpdfMobile(base64: string, documentName: string) {
    await saveAndOpen(await (await fetch(base64)).blob(), documentName);
  }

  private companyLogo(): string | undefined {
    return this.logos.imgdata[this.session.getText('pdfDownloadLogo') ?? ''];
  }
}

const report = (
  title: string,
  titleSize: number,
  head: string[],
  rows: unknown[][],
  size: number,
  picture?: string,
): PdfDocument => ({
  format: 'a4',
  texts: [{ text: title, x: 400, y: 42, size: titleSize }],
  logo: picture ? { picture, x: 30, y: 10, width: 150, height: 50 } : undefined,
  table: { head, rows, size, top: 70 },
});
