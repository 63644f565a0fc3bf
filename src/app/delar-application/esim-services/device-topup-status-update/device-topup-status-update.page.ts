import { Component } from '@angular/core';
import { ServiceStatusesComponent } from '../service-statuses.component';
import { serviceStatusLists } from '../service-statuses';

/** Lists the requested top-ups, so the back office can mark them as completed. */
@Component({
  selector: 'app-device-topup-status-update',
  imports: [ServiceStatusesComponent],
  template: `<app-service-statuses [statusList]="statusList" />`,
})
export class DeviceTopupStatusUpdatePage {
  protected readonly statusList = serviceStatusLists.topup;
}
