/*
 * Passes the top-up entry of `requestedDeviceLists` to the shared details component, which does
 * the rest.
 */
import { Component } from '@angular/core';
import { RequestDetailsComponent } from '../request-details.component';
import { requestedDeviceLists } from '../request-details';

/** Lists the devices with a top-up request. */
@Component({
  selector: 'app-device-topup-request-details',
  imports: [RequestDetailsComponent],
  template: `<app-request-details [deviceList]="deviceList" />`,
})
export class DeviceTopupRequestDetailsPage {
  /**
   * Exposed as a field so that the template can bind it.
   */
  protected readonly deviceList = requestedDeviceLists.topup;
}
