import { inject, Injectable } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { Popups } from '@app/blocks/popup/popups';
import { readJson } from '@app/services/server/server';
import { CertificateCreationComponent } from './certificate-creation.component';
import { CertificateAnswer, FitmentCertificate, buildCertificateRequest, FittedDevice } from './certificate';
import { ExistingCertificateComponent } from './existing-certificate.component';

const certificateExistsText = 'Certificate Already generated';

/** Fitment certificates, which confirm who installed a device in which vehicle. */
@Injectable({ providedIn: 'root' })
export class Certificates {
  private readonly serverActions = inject(ServerActions);
  private readonly popups = inject(Popups);

  /** Shows a device's certificate, or creates it if there is none. */
  async open(device: FittedDevice) {
    const { value: answer, accepted } = await this.serverActions.send<CertificateAnswer>(
      buildCertificateRequest(device),
      {
        successResponse: {
          // A response without a message belongs to the device only if it contains an IMEI.
          isSuccess: ({ message, imei }, text) =>
            (message !== undefined || !!imei) && (!text || text === certificateExistsText),
          message: '',
        },
        safeToRepeat: true,
      },
    );
    if (!answer || !accepted) return;
    if (!answer.message) return void this.popups.open(CertificateCreationComponent, { value: answer, device });
    const certificate = readJson<FitmentCertificate>(answer.certificatedetails);
    const choice = await this.popups.open(ExistingCertificateComponent, {
      message: certificateExistsText,
      certificate,
    });
    if (choice === 'edit') await this.popups.open(CertificateCreationComponent, { device });
  }
}
