import { inject, Injectable } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { Popups } from '@app/blocks/popup/popups';
import { parseJson } from '@app/services/json';
import { get } from '@app/services/server/request';
import { CertificateCreationComponent } from './certificate-creation.component';
import { CertificateAnswer, FitmentCertificate, FittedDevice } from './certificate';
import { ExistingCertificateComponent } from './existing-certificate.component';

const generated = 'Certificate Already generated';

/** The certificates that tell who fitted a device into which vehicle. */
@Injectable({ providedIn: 'root' })
export class Certificates {
  private readonly answers = inject(Answers);
  private readonly popups = inject(Popups);

  /** Shows a device's certificate, or makes one. */
  async open(device: FittedDevice) {
    const answer = await this.find(device, ({ message }) => message === '' || message === generated);
    if (!answer) return;
    if (!answer.message) return void this.popups.open(CertificateCreationComponent, { value: answer, device });
    const certificate = parseJson<FitmentCertificate>(answer.certificatedetails);
    if ((await this.popups.open(ExistingCertificateComponent, { message: generated, certificate })) !== 'edit') return;
    const value = await this.find(device, ({ message }) => message !== undefined);
    if (value) await this.popups.open(CertificateCreationComponent, { value, device });
  }

  private async find({ imei, ...renewal }: FittedDevice, when: (answer: CertificateAnswer) => boolean) {
    const request = get('/global/getCertificateDetails', { imei, ...renewal });
    const { accepted, value } = await this.answers.send<CertificateAnswer>(request, {
      accepted: { when, say: '' },
      harmless: true,
    });
    return accepted ? value : undefined;
  }
}
