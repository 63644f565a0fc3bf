import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { edition } from '@env/editions';
import { saveAndOpen } from '../phone/files';
import { Session } from '../session/session';
import type { PdfDocument } from './draw-pdf';
import { ExportWriter } from './export-writer';
import { PdfLogoService } from './pdf-logo.service';
import editionLogo from './pictures/fms.png';

@Injectable({ providedIn: 'root' })
export class PdfExport {
  private readonly logos = inject(PdfLogoService);
  private readonly session = inject(Session);
  private readonly writer = inject(ExportWriter);

  async createPdf(head: string[], rows: unknown[][], myPlatform: string, pdfName: string) {
    const logo = edition().logo === 'edition' ? editionLogo : this.findCompanyLogo();
    const pdf = buildReport({ title: pdfName, titleSize: 15, head, rows, tableSize: 8, logo });
    const content = await this.writer.write({ pdf });
    // Callers also pass "desktop" for tablets, but the app saves files on a tablet the way it does on a phone.
    const isDownload = myPlatform === 'desktop' && !Capacitor.isNativePlatform();
    // The browser adds the file extension to a download.
    const fileName = isDownload ? pdfName : `${pdfName} ${new Date().toDateString()}.pdf`;
    if (content) await saveAndOpen(content, fileName);
  }

  async downloadPdfReports(head: string[], rows: unknown[][], name: string) {
    const logo = this.findCompanyLogo();
    const pdf = buildReport({ title: 'Reports', titleSize: 25, head, rows, tableSize: 10, logo });
    const content = await this.writer.write({ pdf });
    if (content) await saveAndOpen(content, name);
  }

  /** Saves a document and opens it. `base64` is the document's data URL. */
  async downloadpdfMobile(base64: string, documentName: string) {
    const response = await fetch(base64);
    await saveAndOpen(await response.blob(), documentName);
  }

  private findCompanyLogo(): string | undefined {
    const companyKey = this.session.getText('pdfDownloadLogo') ?? '';
    return this.logos.imgdata[companyKey];
  }
}

interface ReportOptions {
  title: string;
  /** Title font size, in points. */
  titleSize: number;
  head: string[];
  rows: unknown[][];
  /** Table font size, in points. */
  tableSize: number;
  /** A PNG as a data URL. */
  logo?: string;
}

const buildReport = ({ title, titleSize, head, rows, tableSize, logo }: ReportOptions): PdfDocument => ({
  format: 'a4',
  texts: [{ text: title, x: 400, y: 42, size: titleSize }],
  logo: logo ? { picture: logo, x: 30, y: 10, width: 150, height: 50 } : undefined,
  table: { head, rows, size: tableSize, top: 70 },
});
