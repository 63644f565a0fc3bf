import { Component } from '@angular/core';
import { ServiceStatusesComponent } from '../service-statuses.component';
import { serviceStatusLists } from '../service-statuses';

/** Lists the requested extensions, so the back office can mark them as completed. */
@Component({
  selector: 'app-device-extend-status-update',
  imports: [ServiceStatusesComponent],
  template: `<app-service-statuses [statusList]="statusList" />`,
})
export class DeviceExtendStatusUpdatePage {
  protected readonly statusList = serviceStatusLists.extension;
}
