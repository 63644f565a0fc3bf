import { Component, computed, input } from '@angular/core';
import { QrCodeComponent } from '@app/blocks/qr-code/qr-code.component';
import { codeText, FitmentCertificate } from './certificate';

/** What a certificate says, on screen and on paper. */
@Component({
  selector: 'app-fitment-certificate',
  imports: [QrCodeComponent],
  template: `
    @let certificate = of();
    <h3>{{ certificate.CenterName }}</h3>
    <dl>
      <dt>Registration number</dt>
      <dd>{{ certificate.RegistraionNo }}</dd>
      <dt>Chassis number</dt>
      <dd>{{ certificate.ChassisNo }}</dd>
      <dt>Engine number</dt>
      <dd>{{ certificate.EngineNo }}</dd>
      <dt>Panic buttons</dt>
      <dd>{{ certificate.paniccount }}</dd>
    </dl>
    <app-qr-code [text]="code()" />
  `,
  styleUrl: './fitment-certificate.component.css',
})
export class FitmentCertificateComponent {
  readonly of = input.required<FitmentCertificate>();

  protected readonly code = computed(() => codeText(this.of()));
}
