import { Component, inject, input, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { Request } from '@app/services/server/request';

export const certified = 'Certificate Created Successfully';

/** Chooses how long a BSNL certificate holds. The popup closes on a refusal too. */
@Component({
  selector: 'app-certificate-plan',
  imports: [IonButton, PopupComponent, recordParts],
  template: `
    <app-popup heading="BSNL certificate">
      <form id="plan" [formRoot]="plan">
        <app-choice-field label="Validity" [choices]="validities" [formField]="plan.validity" />
      </form>
      <ion-button foot type="submit" form="plan" [disabled]="!plan().valid() || plan().submitting()">Submit</ion-button>
    </app-popup>
  `,
})
export class CertificatePlanComponent {
  private readonly answers = inject(Answers);
  private readonly popup = inject<Popup<typeof certified>>(Popup);

  readonly request = input.required<(validity: string) => Request>();
  /** Said on success; nothing where the page says it. */
  readonly said = input('');

  protected readonly validities = ['1 Year', '2 Year', '3 Year'];
  protected readonly plan = form(signal({ validity: '' }), ({ validity }) => required(validity), {
    submission: {
      action: async () => {
        const { accepted, text } = await this.answers.send(this.request()(this.plan.validity().value()), {
          accepted: { [certified]: this.said() },
        });
        if (text !== undefined) await this.popup.close(accepted ? certified : undefined);
      },
    },
  });
}
