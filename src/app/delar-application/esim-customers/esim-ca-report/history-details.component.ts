import { Component, input } from '@angular/core';
import { EsimDevice } from '../../shared/cards/esim-device';
import { StatusHistoryComponent } from '../../shared/cards/status-history.component';

/** Shows the history of a device's SIM card: its service requests and the resulting card statuses. */
@Component({
  selector: 'app-history-details',
  imports: [StatusHistoryComponent],
  template: `<app-status-history heading="History Status" [device]="value()" />`,
})
export class HistoryDetailsComponent {
  readonly value = input.required<EsimDevice>();
}
