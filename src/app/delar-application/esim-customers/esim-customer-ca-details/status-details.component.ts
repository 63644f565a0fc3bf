import { Component, input } from '@angular/core';
import { EsimDevice } from '../../shared/cards/esim-device';
import { StatusHistoryComponent } from '../../shared/cards/status-history.component';

/** Lists the service requests for a customer's device with their states. */
@Component({
  selector: 'app-status-details',
  imports: [StatusHistoryComponent],
  template: `<app-status-history heading="Status details" [device]="value()" />`,
})
export class StatusDetailsComponent {
  readonly value = input.required<EsimDevice>();
}
