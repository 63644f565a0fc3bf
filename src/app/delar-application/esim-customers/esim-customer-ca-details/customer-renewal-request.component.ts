import { Component, DestroyRef, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { Dialogs } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { years } from '../../shared/cards/plan.component';
import { companyid, renewalSaved } from '../../shared/service-requests/request-lines';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';

/** Asks for the renewal of all cards whose devices a spreadsheet names. It hands back the devices. */
@Component({
  selector: 'app-customer-renewal-request',
  imports: [IonButton, PopupComponent, recordParts, SheetRowsComponent],
  template: `
    <app-popup heading="Bulk renewal">
      <form id="renewal" [formRoot]="renewal">
        <app-choice-field label="Validity" [choices]="years" [formField]="renewal.validityperiod" />
        <app-sheet-rows [of]="sheet" />
      </form>
      <ion-button
        foot
        type="submit"
        form="renewal"
        [disabled]="!renewal().valid() || !sheet.file() || renewal().submitting()"
      >
        Submit
      </ion-button>
    </app-popup>
  `,
})
export class CustomerRenewalRequestComponent {
  private readonly answers = inject(Answers);
  private readonly dialogs = inject(Dialogs);
  private readonly dealerid = inject(DealerSession).dealer.userId;
  private readonly place = inject(DestroyRef);
  readonly popup = inject<Popup<readonly { imei: string }[]>>(Popup);

  protected readonly years = years;
  protected readonly sheet = sheetUpload<{ imei: string }>({ columns: { imei: 'required' } });
  protected readonly renewal = form(signal({ validityperiod: '' }), ({ validityperiod }) => required(validityperiod), {
    submission: { action: () => this.send() },
  });

  private async send() {
    const missing = await this.sheet.missing();
    if (this.place.destroyed) return;
    if (missing) return void this.dialogs.showConfirm(missing, 'refusal');
    const devices = this.sheet.records();
    const query = { companyid, dealerid: this.dealerid, validityperiod: this.renewal.validityperiod().value() };
    const { accepted, text } = await this.answers.send(post('/esim/saveEsimBulkRenewalRequest', devices, query), {
      accepted: { [renewalSaved]: '' },
    });
    if (accepted) await this.popup.close(devices);
    // The user puts the file right and chooses it again.
    else if (text !== undefined) this.sheet.clear();
  }
}
