import { Component, computed, input } from '@angular/core';
import { QrCodeComponent } from '@app/blocks/qr-code/qr-code.component';
import { buildQrCodeText, getCertificateSections, FitmentCertificate } from './certificate';

/** The body of a certificate, used both on screen and in print. */
@Component({
  selector: 'app-fitment-certificate',
  imports: [QrCodeComponent],
  template: `
    <div>
      <h2>{{ certificate().CenterName }}</h2>
      @for (section of sections(); track section.heading) {
        <section>
          <h3>{{ section.heading }}</h3>
          <dl>
            @for (field of section.fields; track field.title) {
              <dt>{{ field.title }}</dt>
              <dd>{{ field.text }}</dd>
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
  /** Builds the text for the QR code. */
  readonly code = input(buildQrCodeText);

  protected readonly sections = computed(() => getCertificateSections(this.certificate()));
}
