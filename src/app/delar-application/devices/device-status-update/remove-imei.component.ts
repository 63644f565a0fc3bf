import { Component, inject, input, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { get } from '@app/services/server/request';
import { activation, CardStage, StagedDevice } from '../../shared/cards/card-stages';
import { cardPassword } from './card-password';

/** Takes a device out of the request that holds it at a stage, once the password has been typed. */
@Component({
  selector: 'app-remove-imei',
  imports: [formParts, IonButton, PopupComponent],
  template: `
    <app-popup size="small" [heading]="'Remove ' + value().imei">
      <form id="removal" [formRoot]="removal">
        <app-input label="Password" type="password" autocomplete="off" [formField]="removal.password" />
      </form>
      <ion-button foot type="submit" form="removal" [disabled]="!removal().valid() || removal().submitting()">
        Remove
      </ion-button>
    </app-popup>
  `,
})
export class RemoveImeiComponent {
  private readonly answers = inject(Answers);
  private readonly isPassword = cardPassword();
  readonly popup = inject<Popup<'Successfully'>>(Popup);

  readonly value = input.required<StagedDevice>();
  readonly selected = input.required<CardStage>();

  protected readonly removal = form(signal({ password: '' }), ({ password }) => required(password), {
    submission: { action: () => this.remove() },
  });

  private async remove() {
    const removedby = this.removal.password().value();
    if (!(await this.isPassword(removedby))) return;
    const { imei, carequestid, renewalrequestid } = this.value();
    const { accepted, text } = await this.answers.send(
      this.selected() === activation
        ? get('/esim/deleteEsimCARequestimei', { carequestno: carequestid, imei, removedby })
        : get('/esim/deleteEsimRenewalRequestimei', { renewalrequestno: renewalrequestid, imei, removedby }),
      {
        accepted: {
          'CA Request Deleted Successfully': 'CA Requested IMEI Removed Successfully',
          'Renewal Request IMEI Deleted Successfully': 'Renewal Request IMEI Removed Successfully',
        },
      },
    );
    if (text !== undefined) await this.popup.close(accepted ? 'Successfully' : undefined);
  }
}
