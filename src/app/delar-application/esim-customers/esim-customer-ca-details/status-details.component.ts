import { Component, input } from '@angular/core';
import { EsimDevice } from '../../shared/cards/esim-device';
import { StatusHistoryComponent } from '../../shared/cards/status-history.component';

/** How far a customer's device has come with its requests. */
@Component({
  selector: 'app-status-details',
  imports: [StatusHistoryComponent],
  template: `<app-status-history heading="Status details" [device]="value()" />`,
})
export class StatusDetailsComponent {
  readonly value = input.required<EsimDevice>();
}
