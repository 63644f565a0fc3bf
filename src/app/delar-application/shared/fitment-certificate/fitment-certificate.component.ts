import { Component, computed, input } from '@angular/core';
import { QrCodeComponent } from '@app/blocks/qr-code/qr-code.component';
import { buildQrCodeText, getCertificateSections, FitmentCertificate } from './certificate';

/** The content of a certificate, on the screen and in print. */
@Component({
  selector: 'app-fitment-certificate',
  imports: [QrCodeComponent],
  template: `
    <div>
      <h2>{{ certificate().CenterName }}</h2>
      @for (each of sections(); track each.part) {
        <section>
          <h3>{{ each.part }}</h3>
          <dl>
            @for (fact of each.facts; track fact.title) {
              <dt>{{ fact.title }}</dt>
              <dd>{{ fact.text }}</dd>
            }
          </dl>
        </section>
      }
      <app-qr-code [text]="code()(certificate())" />
    </div>
  `,
  styleUrl: './fitment-certificate.component.css',
})
export class FitmentCertificateComponent {
  readonly certificate = input.required<FitmentCertificate>();
  /** Returns the text of the QR code. */
  readonly code = input(buildQrCodeText);

  protected readonly sections = computed(() => getCertificateSections(this.certificate()));
}
