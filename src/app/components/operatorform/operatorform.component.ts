import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popups } from '@app/blocks/popup/popups';
import { AjaxService } from '@app/services/server/ajax.service';
import { dayText } from '@app/services/dates';
import { latest } from '@app/services/latest';
import { Preferences } from '@app/services/server/preferences';
import { Session } from '@app/services/session/session';
import { environment } from '@env/environment';

const isKnown = 'Operator Mobile No Already Exists';

/** Adds a driver to the company. */
@Component({
  selector: 'app-operatorform',
  imports: [formParts, IonButton, IonInput, IonSelect, IonSelectOption, PopupComponent],
  template: `
    <app-popup heading="Add operator">
      <form id="operator" [formRoot]="operator">
        <ion-input label="Operator name" [formField]="operator.operatorName" />
        <ion-input label="Contact number" type="tel" [formField]="operator.contact" />
        <ion-input label="Address" [formField]="operator.Address1" />
        <ion-input label="City" [formField]="operator.city" />
        <ion-select label="Country" placeholder="Country" interface="popover" [formField]="operator.country">
          @for (name of countries.value(); track name) {
            <ion-select-option [value]="name">{{ name }}</ion-select-option>
          }
        </ion-select>
        <ion-input label="E-mail" type="email" [formField]="operator.email" />
        <ion-input label="Licence number" [formField]="operator.licence" />
        <ion-input label="Licence expiry" type="date" [min]="today" [formField]="operator.licenceExpiry" />
        <ion-input label="Emergency contact" type="tel" [formField]="operator.emergencyContact" />
      </form>
      <ion-button foot type="submit" form="operator" [disabled]="operator().submitting()">Save</ion-button>
    </app-popup>
  `,
  styles: `
    form {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(240px, 1fr));
      gap: 16px;
    }
  `,
})
export class OperatorformComponent {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly popups = inject(Popups);
  private readonly preferences = inject(Preferences);
  private readonly session = inject(Session);

  protected readonly countries = latest(() => this.preferences.read<string[]>('countries'), []);
  protected readonly today = dayText(new Date());

  private readonly draft = signal({
    operatorName: '',
    contact: '',
    Address1: '',
    city: '',
    country: '',
    email: '',
    licence: '',
    licenceExpiry: '',
    emergencyContact: '',
  });

  protected readonly operator = form(
    this.draft,
    entry => {
      required(entry.operatorName);
      required(entry.contact);
      required(entry.Address1);
      required(entry.city);
      required(entry.country);
      required(entry.licence);
      required(entry.licenceExpiry);
    },
    { submission: { action: () => this.submit() } },
  );

  private async submit() {
    const entry = this.draft();
    const corpId = this.session.text('corpId');
    const isAdded = await this.answers.tell(
      this.ajax.ajaxPutMethod(`${environment.serverUrl.web}/operator/addOperatorInfo`, {
        optId: false,
        operatorId: '',
        operatorStatus: true,
        compnyID: corpId,
        branchID: corpId,
        username: this.session.text('userName'),
        optName: entry.operatorName,
        cntctNo: entry.contact,
        addressLine1: entry.Address1,
        addressLine2: entry.city,
        country: entry.country,
        emailId: entry.email || undefined,
        emergencyContactNumber: entry.emergencyContact || undefined,
        licenceNumber: entry.licence,
        licenceExpiry: entry.licenceExpiry,
      }),
      {
        accepted: {
          when: answer => answer !== isKnown && String(answer).length > 2,
          say: 'Operator added succesfully',
        },
        by: 'toast',
        refusedBy: 'alert',
      },
    );
    if (isAdded) await this.popups.close('added');
  }
}
