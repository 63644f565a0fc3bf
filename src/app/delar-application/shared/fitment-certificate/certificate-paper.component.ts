import { AfterViewInit, Component, ElementRef, inject, input } from '@angular/core';
import { Printing } from '@app/blocks/printing/printing';
import logo from '@app/services/export/pictures/brand.png';
import { environment } from '@env/environment';
import { buildQrCodeText, FitmentCertificate } from './certificate';
import { FitmentCertificateComponent } from './fitment-certificate.component';

/** Print options for one kind of certificate. */
export interface CertificatePrintOptions {
  buildQrCodeText?: (certificate: FitmentCertificate) => string;
  /** Watermark height, as a percentage of the page height. */
  watermarkHeight?: number;
  /** Text below the certificate. */
  note?: string;
}

/**
 * The printable version of a certificate, on top of its watermark. The watermark is an `<img>` because browsers usually
 * leave out background images when printing.
 */
@Component({
  selector: 'app-certificate-paper',
  imports: [FitmentCertificateComponent],
  template: `
    @if (watermark) {
      <img class="watermark" alt="" [src]="watermark" [style.height.%]="watermarkHeight()" />
    }
    <header>
      <h1>Fitment certificate</h1>
      <img alt="" [src]="logo" />
    </header>
    <app-fitment-certificate [certificate]="certificate()" [code]="buildQrCodeText()" />
    <p>{{ note() }}</p>
  `,
  styles: `
    @page {
      size: A4;
      margin: 0;
    }

    :host {
      position: absolute;
      inset: 0 auto auto 0;
      box-sizing: border-box;
      width: 210mm;
      /*
       * Page margins. This is a border because padding would count towards the height that we check for overflowing
       * text.
       */
      border: solid transparent;
      border-width: 16mm 17mm;
      color: #000;
      font: 9.5pt/1.35 sans-serif;
    }

    .watermark {
      position: fixed;
      z-index: -1;
      inset: 0 auto auto 0;
      width: 100%;
    }

    header {
      display: flex;
      align-items: center;
      justify-content: space-between;
      margin-bottom: 4mm;
    }

    header img {
      height: 16mm;
      mix-blend-mode: multiply;
    }

    h1 {
      margin: 0;
      font-size: 20pt;
    }
  `,
  // Matches the watermark's height on an A4 page (297 mm high), minus a little, because rounding could otherwise add a
  // second page.
  host: { '[style.height.mm]': '2.96 * watermarkHeight()' },
})
export class CertificatePaperComponent implements AfterViewInit {
  private readonly paper = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly certificate = input.required<FitmentCertificate>();
  readonly buildQrCodeText = input(buildQrCodeText);
  readonly watermarkHeight = input(85);
  readonly note = input('');

  protected readonly watermark = environment.certificateWatermark;
  protected readonly logo = logo;

  /** Shrinks the font, down to 5pt if necessary, so that long addresses don't push the text past the watermark. */
  ngAfterViewInit() {
    const { paper } = this;
    const isTooTall = () => paper.scrollHeight > paper.clientHeight;
    for (let fontSize = 9; fontSize >= 5 && isTooTall(); fontSize -= 0.5) {
      paper.style.fontSize = `${fontSize}pt`;
    }
  }
}

/**
 * Creates a function that prints a certificate. It resolves to `false` if nothing could be printed, for example because
 * the browser blocked the print window.
 */
export function createCertificatePrinter(options: CertificatePrintOptions = {}) {
  const printing = inject(Printing);
  return (certificate: FitmentCertificate) =>
    printing.print(
      'Fitment certificate',
      CertificatePaperComponent,
      { certificate, ...options },
      'width=900,height=1000',
    );
}
