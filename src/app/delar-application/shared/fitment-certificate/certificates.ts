import { inject, Injectable } from '@angular/core';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { Popups } from '@app/blocks/popup/popups';
import { readJson } from '@app/services/server/server';
import { CertificateCreationComponent } from './certificate-creation.component';
import { CertificateResponse, FitmentCertificate, buildCertificateRequest, FittedDevice } from './certificate';
import { ExistingCertificateComponent } from './existing-certificate.component';

const certificateExistsText = 'Certificate Already generated';

/**
 * Whether the response contains a certificate, or the vehicle data for creating one. `text` is the server's message, or
 * empty. If the response has no `message` key, it must at least contain an IMEI.
 */
function isCertificateResponse({ message, imei }: CertificateResponse, text: string) {
  const isAboutDevice = message !== undefined || !!imei;
  const isRefusal = !!text && text !== certificateExistsText;
  return isAboutDevice && !isRefusal;
}

/** Shows and creates fitment certificates, which confirm who installed a device and in which vehicle. */
@Injectable({ providedIn: 'root' })
export class Certificates {
  private readonly serverActions = inject(ServerActions);
  private readonly popups = inject(Popups);

  /** Shows a device's certificate, or the form for creating one if it doesn't exist yet. */
  async open(device: FittedDevice) {
    const request = buildCertificateRequest(device);
    const { value: response, accepted } = await this.serverActions.send<CertificateResponse>(request, {
      successResponse: { isSuccess: isCertificateResponse, message: noMessage },
      isIdempotent: true,
    });
    if (!response || !accepted) return;

    const hasCertificate = !!response.message;
    if (!hasCertificate) {
      const vehicleData = response;
      void this.popups.open(CertificateCreationComponent, { value: vehicleData, device });
      return;
    }
    const choice = await this.popups.open(ExistingCertificateComponent, {
      message: certificateExistsText,
      certificate: readJson<FitmentCertificate>(response.certificatedetails),
    });
    if (choice === 'edit') await this.popups.open(CertificateCreationComponent, { device });
  }
}
