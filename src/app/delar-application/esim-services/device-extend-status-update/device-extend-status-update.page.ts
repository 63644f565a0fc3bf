import { Component } from '@angular/core';
import { ServiceStatusesComponent } from '../service-statuses.component';
import { serviceStatuses } from '../service-statuses';

/** Lists the requested extensions, and records which of them have been carried out. */
@Component({
  selector: 'app-device-extend-status-update',
  imports: [ServiceStatusesComponent],
  template: `<app-service-statuses [serviceStatuses]="statuses" />`,
})
export class DeviceExtendStatusUpdatePage {
  protected readonly statuses = serviceStatuses.extension;
}
