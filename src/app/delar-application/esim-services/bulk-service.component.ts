import { Component, computed, input } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { formatDeviceCount } from '../shared/cards/device-count';
import { ServiceStatus, ServiceStatuses } from './service-statuses';

/** Records that a requested service has been carried out for several devices. */
@Component({
  selector: 'app-bulk-service',
  imports: [DataGridComponent, recordParts],
  template: `
    <app-record-form popup [heading]="serviceStatuses().heading" [subject]="deviceCount(value())" [record]="status">
      <app-input label="Comment" [lines]="2" [formField]="status.entries.comment" />
      <app-data-grid
        below
        filters="none"
        [rows]="value()"
        [columns]="columns()"
        [emptyCells]="{ text: '--', alsoEmpty: [0] }"
      />
    </app-record-form>
  `,
})
export class BulkServiceComponent {
  readonly serviceStatuses = input.required<ServiceStatuses>();
  readonly value = input.required<readonly ServiceStatus[]>();

  protected readonly deviceCount = formatDeviceCount;
  protected readonly columns = computed((): FieldColumn<ServiceStatus>[] => [
    { field: 'imei', title: 'IMEI No' },
    { field: 'validityperiod', title: this.serviceStatuses().asked },
  ]);

  protected readonly status = recordForm({
    defaults: () => ({ comment: '' }),
    disableUntilValid: true,
    request: ({ comment }) => this.serviceStatuses().saveMany(this.value(), comment),
    successResponse: () => this.serviceStatuses().saved,
    retryWithoutAsking: true,
  });
}
