import { Component, inject, input } from '@angular/core';
import { validate } from '@angular/forms/signals';
import { anySuccess } from '@app/blocks/server-actions';
import { toNumberText } from '@app/blocks/form/numbers';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toReadingText } from '@app/components/fleet-form/vehicle-form-value';
import { serverPaths } from '@app/services/server/server-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

/** A vehicle's odometer reading and details of its last correction. Readings are in kilometres. */
export interface OdometerDetail {
  imeino: string;
  plateno: string;
  odometer: number | string;
  formerodometer: number | string;
  changeddate: string;
  changedby: string;
}

/** Matches up to seven digits. Empty fields match, too, because they have their own error message. */
const wholeKilometres = /^\d{0,7}$/;

/** Corrects a vehicle's odometer reading. */
@Component({
  selector: 'app-edit-detail',
  imports: [recordParts],
  template: `
    <app-record-form popup size="small" heading="Odometer" [subject]="vehicle().plateno" [record]="readingForm">
      <app-input label="Odometer (km)" inputmode="numeric" [formField]="readingForm.entries.odometer" />
    </app-record-form>
  `,
})
export class EditDetailComponent {
  private readonly userId = inject(DealerSession).dealer.userId;

  /** The vehicle to correct, with its current reading. Empty if the popup was opened by URL. */
  readonly value = input.required<Partial<OdometerDetail>>();
  protected readonly vehicle = this.value;

  protected readonly readingForm = recordForm({
    editedRecord: this.vehicle,
    defaults: () => ({ odometer: '' }),
    fromRecord: ({ odometer }) => ({ odometer: toReadingText(odometer) }),
    numberFields: ['odometer'],
    rules: ({ odometer }) =>
      validate(odometer, ({ value }) =>
        wholeKilometres.test(toNumberText(value()))
          ? undefined
          : { kind: 'odometer', message: 'Please enter whole kilometres' },
      ),
    validate: () => (this.vehicle().imeino ? undefined : 'Choose a vehicle in the list first'),
    request: ({ odometer }) =>
      post(serverPaths.odometerChange, { imeino: this.vehicle().imeino, odometer, changedby: this.userId }),
    successResponse: anySuccess({ message: 'Odometer Changed Successfully' }),
  });
}
