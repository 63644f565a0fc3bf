import { Component, input } from '@angular/core';
import { EsimDevice } from '../../shared/cards/esim-device';
import { StatusHistoryComponent } from '../../shared/cards/status-history.component';

/** Lists the service requests for a device's card with their states. */
@Component({
  selector: 'app-history-details',
  imports: [StatusHistoryComponent],
  template: `<app-status-history heading="History Status" [device]="value()" />`,
})
export class HistoryDetailsComponent {
  readonly value = input.required<EsimDevice>();
}
