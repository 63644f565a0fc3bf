import { Component } from '@angular/core';
import { ServiceStatusesComponent } from '../service-statuses.component';
import { serviceStatuses } from '../service-statuses';

/** Records which top-ups have been carried out. */
@Component({
  selector: 'app-device-topup-status-update',
  imports: [ServiceStatusesComponent],
  template: `<app-service-statuses [of]="statuses" />`,
})
export class DeviceTopupStatusUpdatePage {
  protected readonly statuses = serviceStatuses.topup;
}
