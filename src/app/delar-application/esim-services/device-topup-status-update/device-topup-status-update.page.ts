import { Component } from '@angular/core';
import { ServiceStatusesComponent } from '../service-statuses.component';
import { serviceStatusLists } from '../service-statuses';

/** Lists the requested top-ups, and records which of them have been carried out. */
@Component({
  selector: 'app-device-topup-status-update',
  imports: [ServiceStatusesComponent],
  template: `<app-service-statuses [statusList]="statusList" />`,
})
export class DeviceTopupStatusUpdatePage {
  protected readonly statusList = serviceStatusLists.topup;
}
