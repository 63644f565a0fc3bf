import { Component, input } from '@angular/core';
import { EsimDevice } from '../../shared/cards/esim-device';
import { StatusHistoryComponent } from '../../shared/cards/status-history.component';

/** Shows the history of a customer's device: its service requests and the resulting card statuses. */
@Component({
  selector: 'app-status-details',
  imports: [StatusHistoryComponent],
  template: `<app-status-history heading="Status details" [device]="value()" />`,
})
export class StatusDetailsComponent {
  readonly value = input.required<EsimDevice>();
}
