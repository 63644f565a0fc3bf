import { Component, inject, input } from '@angular/core';
import { validate } from '@angular/forms/signals';
import { ownWords } from '@app/blocks/answers';
import { numberText } from '@app/blocks/form/numbers';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { readingOf } from '@app/components/fleet-form/vehicle-entry';
import { openPaths } from '@app/services/server/open-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

/** What a vehicle's odometer shows, and who last corrected it. Both readings are in kilometres. */
export interface OdometerDetail {
  imeino: string;
  plateno: string;
  odometer: number | string;
  formerodometer: number | string;
  changeddate: string;
  changedby: string;
}

/** Corrects what a vehicle's odometer shows. */
@Component({
  selector: 'app-edit-detail',
  imports: [recordParts],
  template: `
    <app-record-form popup size="small" heading="Odometer" [about]="value().plateno" [record]="reading">
      <app-input label="Odometer (km)" inputmode="numeric" [formField]="reading.entries.odometer" />
    </app-record-form>
  `,
})
export class EditDetailComponent {
  private readonly changedby = inject(DealerSession).dealer.userId;

  /** Without one there is nothing to correct. */
  readonly value = input.required<Partial<OdometerDetail>>();

  protected readonly reading = recordForm({
    opened: this.value,
    fresh: () => ({ odometer: '' }),
    taken: ({ odometer }) => ({ odometer: readingOf(odometer) }),
    numbers: ['odometer'],
    rules: ({ odometer }) =>
      validate(odometer, ({ value }) =>
        /^\d{0,7}$/.test(numberText(value()))
          ? undefined
          : { kind: 'odometer', message: 'Please enter whole kilometres' },
      ),
    missing: () => !this.value().imeino && 'Choose a vehicle in the list first',
    request: ({ odometer }) =>
      post(openPaths.odometerChange, { imeino: this.value().imeino, odometer, changedby: this.changedby }),
    accepted: ownWords('Odometer Changed Successfully'),
  });
}
