import { Component, inject, input } from '@angular/core';
import { Printing } from '@app/blocks/printing/printing';
import { environment } from '@env/environment';
import { FitmentCertificate } from './certificate';
import { FitmentCertificateComponent } from './fitment-certificate.component';

/** A certificate over its watermark. Printers leave backgrounds out, so that one is a picture. */
@Component({
  selector: 'app-certificate-paper',
  imports: [FitmentCertificateComponent],
  template: `
    @if (watermark) {
      <img alt="" [src]="watermark" />
    }
    <h1>Fitment certificate</h1>
    <app-fitment-certificate [of]="certificate()" />
  `,
  styles: `
    :host {
      display: block;
      padding: 20vh 12% 0;
      color: #000;
      font: 13pt/1.4 sans-serif;
    }

    img {
      position: fixed;
      z-index: -1;
      inset: 0 auto auto 0;
      width: 100%;
      height: 85%;
    }

    h1 {
      margin: 0 0 8mm;
      font-size: 22pt;
    }
  `,
})
export class CertificatePaperComponent {
  readonly certificate = input.required<FitmentCertificate>();

  protected readonly watermark = environment.certificateWatermark;
}

/** Tells whether the certificate went to paper. */
export function certificatePrinting() {
  const printing = inject(Printing);
  return (certificate: FitmentCertificate) =>
    printing.open('Fitment certificate', CertificatePaperComponent, { certificate }, 'width=900,height=1000');
}
