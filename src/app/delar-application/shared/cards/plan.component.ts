import { Component, inject, input } from '@angular/core';
import { SubmitOptions } from '@app/blocks/server-actions';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { Request } from '@app/services/server/request';

export const years = ['1 Year', '2 Year', '3 Year'];

/**
 * Chooses how long a service holds, and asks for it. The popup hands back the server's word for yes, and closes on a
 * refusal too.
 */
@Component({
  selector: 'app-plan',
  imports: [recordParts],
  template: `
    <app-record-form popup size="small" submitLabel="Submit" [heading]="heading()" [subject]="about()" [record]="plan">
      <app-choice-field
        label="Select the Plan"
        placeholder="Select the Plan Validity"
        [choices]="choices()"
        [formField]="plan.entries.validity"
      />
    </app-record-form>
  `,
})
export class PlanComponent {
  private readonly popup = inject(Popup);

  readonly heading = input.required<string>();
  /** Whose service it is. */
  readonly about = input.required<string>();
  readonly choices = input(years);
  readonly request = input.required<(validity: string) => Request>();
  readonly accepted = input.required<SubmitOptions<unknown>['accepted']>();
  /** Where to look when the server does not answer. */
  readonly howToCheck = input.required<string>();

  protected readonly plan = recordForm({
    defaults: () => ({ validity: '' }),
    disableUntilValid: true,
    request: ({ validity }) => this.request()(validity),
    accepted: () => this.accepted(),
    howToCheck: () => this.howToCheck(),
    afterRefusal: () => this.popup.close(),
  });
}
