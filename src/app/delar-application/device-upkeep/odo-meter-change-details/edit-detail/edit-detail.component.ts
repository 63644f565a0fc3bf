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

/** A vehicle's odometer reading, the reading before the last correction, and who corrected it. In kilometres. */
export interface OdometerDetail {
  imeino: string;
  plateno: string;
  odometer: number | string;
  formerodometer: number | string;
  changeddate: string;
  changedby: string;
}

/** Up to seven digits. Also matches an empty field, which has its own message. */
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

  /** The vehicle's current odometer reading. */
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
