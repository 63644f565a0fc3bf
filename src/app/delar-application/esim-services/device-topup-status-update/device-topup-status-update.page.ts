import { Component } from '@angular/core';
import { ServiceStatusesComponent } from '../service-statuses.component';
import { serviceStatuses } from '../service-statuses';

/** Lists the requested top-ups, and records which of them have been carried out. */
@Component({
  selector: 'app-device-topup-status-update',
  imports: [ServiceStatusesComponent],
  template: `<app-service-statuses [serviceStatuses]="statuses" />`,
})
export class DeviceTopupStatusUpdatePage {
  protected readonly statuses = serviceStatuses.topup;
}
