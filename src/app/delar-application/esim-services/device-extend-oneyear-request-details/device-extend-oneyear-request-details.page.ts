import { Component } from '@angular/core';
import { RequestDetailsComponent } from '../request-details.component';
import { requestDetails } from '../request-details';

/** The devices that the user has asked to be prolonged by a year. */
@Component({
  selector: 'app-device-extend-oneyear-request-details',
  imports: [RequestDetailsComponent],
  template: `<app-request-details [of]="details" />`,
})
export class DeviceExtendOneyearRequestDetailsPage {
  protected readonly details = requestDetails.extension;
}
