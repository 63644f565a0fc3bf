import { Component, inject, input, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { Request } from '@app/services/server/request';

export const years = ['1 Year', '2 Year', '3 Year'];

/**
 * Chooses how long a service holds, and asks for it. The popup hands back the server's word for yes, and closes on a
 * refusal too.
 */
@Component({
  selector: 'app-plan',
  imports: [IonButton, PopupComponent, recordParts],
  template: `
    <app-popup size="small" [heading]="heading()">
      <form id="plan" [formRoot]="plan">
        <app-choice-field
          label="Select the Plan"
          placeholder="Select the Plan Validity"
          [choices]="choices()"
          [formField]="plan.validity"
        />
      </form>
      <ion-button foot type="submit" form="plan" [disabled]="!plan().valid() || plan().submitting()">Submit</ion-button>
    </app-popup>
  `,
})
export class PlanComponent {
  private readonly answers = inject(Answers);
  private readonly popup = inject<Popup<string>>(Popup);

  readonly heading = input.required<string>();
  readonly choices = input(years);
  readonly request = input.required<(validity: string) => Request>();
  /** The server's word for yes. */
  readonly accepted = input.required<string>();
  /** Said on success; nothing where the page says it. */
  readonly said = input('');

  protected readonly plan = form(signal({ validity: '' }), ({ validity }) => required(validity), {
    submission: {
      action: async () => {
        const { accepted, text } = await this.answers.send(this.request()(this.plan.validity().value()), {
          accepted: { [this.accepted()]: this.said() },
        });
        if (text !== undefined) await this.popup.close(accepted ? text : undefined);
      },
    },
  });
}
