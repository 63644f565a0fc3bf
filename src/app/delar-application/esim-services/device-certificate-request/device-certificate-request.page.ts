/*
 * Passes the certificate entry of `requestedDeviceLists` to the shared details component, which
 * does the rest.
 */
import { Component } from '@angular/core';
import { RequestDetailsComponent } from '../request-details.component';
import { requestedDeviceLists } from '../request-details';

/** Lists the devices with a BSNL certificate request. */
@Component({
  selector: 'app-device-certificate-request',
  imports: [RequestDetailsComponent],
  template: `<app-request-details [deviceList]="deviceList" />`,
})
export class DeviceCertificateRequestPage {
  /**
   * Exposed as a field so that the template can bind it.
   */
  protected readonly deviceList = requestedDeviceLists.certificate;
}
