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
    const answer = await this.find(device, text => !text || text === generated);
    if (!answer) return;
    if (!answer.message) return void this.popups.open(CertificateCreationComponent, { value: answer, device });
    const certificate = parseJson<FitmentCertificate>(answer.certificatedetails);
    if ((await this.popups.open(ExistingCertificateComponent, { message: generated, certificate })) !== 'edit') return;
    const value = await this.find(device, () => true);
    if (value) await this.popups.open(CertificateCreationComponent, { value, device });
  }

  /** Without a message, only an answer that names the device is about it. */
  private async find({ imei, ...renewal }: FittedDevice, isYes: (text: string) => boolean) {
    const request = get('/global/getCertificateDetails', { imei, ...renewal });
    const { accepted, value } = await this.answers.send<CertificateAnswer>(request, {
      accepted: {
        when: (answer, text) => (typeof answer.message === 'string' || !!answer.imei) && isYes(text),
        say: '',
      },
      harmless: true,
    });
    return accepted ? value : undefined;
  }
}
