import { Component, inject, input } from '@angular/core';
import { SubmitOptions } from '@app/blocks/server-actions';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { Request } from '@app/services/server/request';

export const validityPeriods = ['1 Year', '2 Year', '3 Year'];

/**
 * Popup for requesting a service, such as a renewal, for the term that the user picks. On success, it closes and
 * returns the server's text, or 'saved' if there is none. If the server refuses, it closes without a result.
 */
@Component({
  selector: 'app-plan',
  imports: [recordParts],
  template: `
    <app-record-form
      popup
      size="small"
      submitLabel="Submit"
      [heading]="heading()"
      [subject]="about()"
      [record]="planForm"
    >
      <app-choice-field
        label="Select the Plan"
        placeholder="Select the Plan Validity"
        [choices]="choices()"
        [formField]="planForm.entries.validity"
      />
    </app-record-form>
  `,
})
export class PlanComponent {
  private readonly popup = inject(Popup);

  readonly heading = input.required<string>();
  /** Which devices the service is for: an IMEI, or a count such as "3 devices". */
  readonly about = input.required<string>();
  readonly choices = input(validityPeriods);
  readonly request = input.required<(validity: string) => Request>();
  readonly successResponse = input.required<SubmitOptions<unknown>['successResponse']>();
  /** Shown if we don't get a clear response. Tells the user where to check whether the request was saved. */
  readonly noResponseHint = input.required<string>();

  protected readonly planForm = recordForm({
    defaults: () => ({ validity: '' }),
    disableUntilValid: true,
    request: ({ validity }) => this.request()(validity),
    successResponse: () => this.successResponse(),
    noResponseHint: () => this.noResponseHint(),
    afterRefusal: () => this.popup.close(),
  });
}
