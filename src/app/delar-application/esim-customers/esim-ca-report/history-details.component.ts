import { Component, input } from '@angular/core';
import { EsimDevice } from '../../shared/cards/esim-device';
import { StatusHistoryComponent } from '../../shared/cards/status-history.component';

/** The states that a device's card went through. */
@Component({
  selector: 'app-history-details',
  imports: [StatusHistoryComponent],
  template: `<app-status-history heading="History Status" [device]="value()" />`,
})
export class HistoryDetailsComponent {
  readonly value = input.required<EsimDevice>();
}
