import { Location } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { email, form, required, validate } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { Dialogs } from '@app/services/dialogs';
import { latest } from '@app/services/latest';
import { Preferences } from '@app/services/server/preferences';
import { Session } from '@app/services/session/session';
import { CompanyCreation } from './company-creation';

/** Signs up somebody who logs in with a phone number that no company holds yet. */
@Component({
  selector: 'app-add-company',
  imports: [AnswerComponent, formParts, IonButton, IonInput, IonSelect, IonSelectOption, PageComponent],
  template: `
    <app-page heading="Company" back (left)="location.back()">
      <form [formRoot]="details">
        <ion-input label="First name" autocomplete="given-name" [formField]="details.firstName" />
        <ion-input label="Last name" autocomplete="family-name" [formField]="details.lastname" />
        <ion-input label="E-mail" type="email" autocomplete="email" [formField]="details.email" />
        <ion-input label="Date" type="date" [formField]="details.date" />
        <ion-input label="Address" autocomplete="street-address" [formField]="details.address" />
        <ion-select label="Country" interface="popover" [formField]="details.country">
          @for (country of countries.value(); track country) {
            <ion-select-option [value]="country">{{ country }}</ion-select-option>
          }
        </ion-select>
        @if (countries.failed() || codes.failed()) {
          <app-answer [of]="[countries, codes]" failure="The countries could not be loaded." />
        }
        <ion-input label="City" [formField]="details.city" />
        <ion-input label="Contact number" type="tel" autocomplete="tel-national" [formField]="details.contactNo" />
        <ion-select label="Gender" interface="popover" [formField]="details.gender">
          <ion-select-option value="male">Male</ion-select-option>
          <ion-select-option value="female">Female</ion-select-option>
        </ion-select>
        <ion-button type="submit" [disabled]="details().submitting()">Sign up</ion-button>
      </form>
    </app-page>
  `,
  styles: `
    form {
      display: grid;
      gap: 16px;
      max-width: 480px;
    }
  `,
})
export class AddCompanyPage {
  private readonly dialogs = inject(Dialogs);
  private readonly creation = inject(CompanyCreation);
  protected readonly location = inject(Location);
  private readonly preferences = inject(Preferences);

  protected readonly countries = latest(() => this.preferences.words('countries', 'null'), []);
  protected readonly codes = latest<Record<string, string>>(() => this.preferences.record('countrycode', 'null'), {});

  private readonly draft = signal({
    firstName: '',
    lastname: '',
    email: '',
    date: '',
    address: '',
    country: '',
    city: '',
    contactNo: inject(Session).text('PhoneNumber') ?? '',
    gender: 'male',
  });

  protected readonly details = form(
    this.draft,
    entry => {
      required(entry.firstName);
      required(entry.lastname);
      email(entry.email);
      required(entry.date);
      required(entry.address);
      required(entry.country);
      required(entry.city);
      validate(entry.contactNo, ({ value }) =>
        value().length === 10 ? undefined : { kind: 'length', message: 'Enter the 10 Digit Contact Number' },
      );
    },
    { submission: { action: () => this.signUp() } },
  );

  private async signUp() {
    const entry = this.draft();
    if (!(await this.creation.create({ ...entry, countryCode: this.codes.value()[entry.country] }))) return;
    this.location.back();
    await this.dialogs.presentToast('Successfully Presisted', 'success');
  }
}
