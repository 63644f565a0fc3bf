import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { dayText } from '@app/services/dates';
import { latest } from '@app/services/latest';
import { Preferences } from '@app/services/server/preferences';
import { put } from '@app/services/server/request';
import { Session } from '@app/services/session/session';

const exists = 'Operator Mobile No Already Exists';

/** Adds a driver to the company. */
@Component({
  selector: 'app-operatorform',
  imports: [formParts, AnswerComponent, IonButton, IonInput, IonSelect, IonSelectOption, PopupComponent],
  template: `
    <app-popup heading="Add operator">
      @if (countries.failed()) {
        <app-answer [of]="countries" failure="The countries could not be loaded." />
      }
      <form id="operator" [formRoot]="operator">
        <ion-input label="Operator name" [formField]="operator.name" />
        <ion-input label="Contact number" type="tel" [formField]="operator.contact" />
        <ion-input label="Address" [formField]="operator.address" />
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
  private readonly answers = inject(Answers);
  readonly popup = inject<Popup<'added'>>(Popup);
  private readonly preferences = inject(Preferences);
  private readonly session = inject(Session);

  protected readonly countries = latest(() => this.preferences.words('countries'), []);
  protected readonly today = dayText(new Date());

  private readonly draft = signal({
    name: '',
    contact: '',
    address: '',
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
      required(entry.name);
      required(entry.contact);
      required(entry.address);
      required(entry.city);
      required(entry.country);
      required(entry.licence);
      required(entry.licenceExpiry);
    },
    { submission: { action: () => this.save() } },
  );

  private async save() {
    const entry = this.draft();
    const corpId = this.session.text('corpId');
    const isAdded = await this.answers.tell(
      put('/operator/addOperatorInfo', {
        optId: false,
        operatorId: '',
        operatorStatus: true,
        compnyID: corpId,
        branchID: corpId,
        username: this.session.text('userName'),
        optName: entry.name,
        cntctNo: entry.contact,
        addressLine1: entry.address,
        addressLine2: entry.city,
        country: entry.country,
        emailId: entry.email || undefined,
        emergencyContactNumber: entry.emergencyContact || undefined,
        licenceNumber: entry.licence,
        licenceExpiry: entry.licenceExpiry,
      }),
      {
        accepted: {
          // Any text but the shortest is a yes; what comes as a record explains a no.
          when: answer => typeof answer !== 'object' && answer !== exists && String(answer).length > 2,
          say: 'Operator added succesfully',
        },
        by: 'toast',
        refusedBy: 'alert',
      },
    );
    if (isAdded) await this.popup.close('added');
  }
}
