/*
 * Shows a form with a single comment above a grid of the chosen devices, and saves them all in one
 * request. The `statusList` input makes the popup fit a particular service: it provides the
 * heading, the title of the validity column, the save request and the success text. The devices
 * come in through `value` and aren't edited here.
 */
import { Component, computed, input } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { formatDeviceCount } from '../shared/cards/device-count';
import { ServiceStatus, ServiceStatusList } from './service-statuses';

/** Popup for marking a requested service as completed for several devices at once. */
@Component({
  selector: 'app-bulk-service',
  imports: [DataGridComponent, recordParts],
  template: `
    <app-record-form
      popup
      [heading]="statusList().heading"
      [subject]="formatDeviceCount(services())"
      [record]="statusForm"
    >
      <app-input label="Comment" [lines]="2" [formField]="statusForm.entries.comment" />
      <app-data-grid
        below
        filters="none"
        [rows]="services()"
        [columns]="columns()"
        [emptyCells]="{ text: '--', alsoEmpty: [0] }"
      />
    </app-record-form>
  `,
})
export class BulkServiceComponent {
  readonly statusList = input.required<ServiceStatusList>();
  readonly value = input.required<readonly ServiceStatus[]>();
  /**
   * This is the same signal under a clearer name, not a copy, so it follows changes to the input.
   */
  protected readonly services = this.value;

  protected readonly formatDeviceCount = formatDeviceCount;
  /**
   * Computed because the second title depends on `statusList`, and a required input can't be read
   * yet while the fields are being initialized.
   */
  protected readonly columns = computed((): FieldColumn<ServiceStatus>[] => [
    { field: 'imei', title: 'IMEI No' },
    { field: 'validityperiod', title: this.statusList().validityLabel },
  ]);

  protected readonly statusForm = recordForm({
    defaults: () => ({ comment: '' }),
    disableUntilValid: true,
    // Reads the devices when the request is built, and applies the one comment to the whole
    // selection.
    request: ({ comment }) => this.statusList().buildBulkSaveRequest(this.services(), comment),
    successResponse: () => this.statusList().successText,
    skipRetryConfirmation: true,
  });
}
