import { Component, inject, input, linkedSignal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { openPaths } from '@app/services/server/open-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { activation, CardStage, StagedDevice } from '../../shared/cards/card-stages';
import { cardPassword } from './card-password';

/** Corrects the day that a card ends, once the password has been typed. */
@Component({
  selector: 'app-password',
  imports: [formParts, IonButton, PopupComponent],
  template: `
    <app-popup size="small" [heading]="'Card end date of ' + value().imei">
      <form id="correction" [formRoot]="correction">
        <app-input label="Card end date" type="date" [formField]="correction.cardenddate" />
        <app-input label="Password" type="password" autocomplete="off" [formField]="correction.password" />
      </form>
      <ion-button foot type="submit" form="correction" [disabled]="!correction().valid() || correction().submitting()">
        Save
      </ion-button>
    </app-popup>
  `,
})
export class PasswordComponent {
  private readonly answers = inject(Answers);
  private readonly isPassword = cardPassword();
  private readonly user = inject(DealerSession).dealer;
  readonly popup = inject<Popup<'Successfully'>>(Popup);

  readonly value = input.required<StagedDevice>();
  readonly selected = input.required<CardStage>();

  protected readonly correction = form(
    linkedSignal(() => ({ cardenddate: this.value().cardenddate, password: '' })),
    ({ cardenddate, password }) => {
      required(cardenddate);
      required(password);
    },
    { submission: { action: () => this.save() } },
  );

  private async save() {
    const { cardenddate, password } = this.correction().value();
    if (!(await this.isPassword(password))) return;
    const stage = this.selected();
    const renewalno = stage === activation ? '' : String(stage);
    const corrected = { imei: this.value().imei, renewalno, cardenddate, createdby: this.user.userId };
    const isSaved = await this.answers.tell(post(openPaths.cardEndDate, corrected), {
      accepted: 'Card End Date Saved Successfully',
    });
    if (isSaved) await this.popup.close('Successfully');
  }
}
