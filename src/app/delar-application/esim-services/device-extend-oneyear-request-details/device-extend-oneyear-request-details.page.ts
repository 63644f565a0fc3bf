import { Component } from '@angular/core';
import { RequestDetailsComponent } from '../request-details.component';
import { requestedDeviceLists } from '../request-details';

/** Lists the devices with a request for a one-year extension. */
@Component({
  selector: 'app-device-extend-oneyear-request-details',
  imports: [RequestDetailsComponent],
  template: `<app-request-details [deviceList]="deviceList" />`,
})
export class DeviceExtendOneyearRequestDetailsPage {
  protected readonly deviceList = requestedDeviceLists.extension;
}
