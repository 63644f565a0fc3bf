import { Location } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { email, form, maxLength, minLength, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { Dialogs } from '@app/services/dialogs';
import { latest } from '@app/services/latest';
import { Preferences } from '@app/services/server/preferences';
import { Session } from '@app/services/session/session';
import { CompanyCreation } from './company-creation';

const tenDigits = 'Enter the 10 Digit Contact Number';

/** Signs up somebody who logs in with a phone number that no company holds yet. */
@Component({
  selector: 'app-add-company',
  imports: [ChoiceFieldComponent, AnswerComponent, formParts, IonButton, PageComponent],
  template: `
    <app-page heading="Company" back (left)="location.back()">
      <form [formRoot]="details">
        <app-input label="First name" autocomplete="given-name" [formField]="details.firstName" />
        <app-input label="Last name" autocomplete="family-name" [formField]="details.lastname" />
        <app-input label="E-mail" type="email" autocomplete="email" [formField]="details.email" />
        <app-input label="Date" type="date" [formField]="details.date" />
        <app-input label="Address" autocomplete="street-address" [formField]="details.address" />
        <app-choice-field label="Country" [choices]="countries" [formField]="details.country" />
        @if (countries.failed() || codes.failed()) {
          <app-answer [of]="[countries, codes]" failure="The countries could not be loaded." />
        }
        <app-input label="City" [formField]="details.city" />
        <app-input label="Contact number" type="tel" autocomplete="tel-national" [formField]="details.contactNo" />
        <app-field label="Gender">
          <select [formField]="details.gender">
            <option value="male">Male</option>
            <option value="female">Female</option>
          </select>
        </app-field>
        <ion-button type="submit" [disabled]="details().submitting()">Sign up</ion-button>
      </form>
    </app-page>
  `,
  styles: `
    form {
      display: grid;
      gap: 16px;
      max-width: var(--width-field);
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
      required(entry.contactNo, { message: tenDigits });
      minLength(entry.contactNo, 10, { message: tenDigits });
      maxLength(entry.contactNo, 10, { message: tenDigits });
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
