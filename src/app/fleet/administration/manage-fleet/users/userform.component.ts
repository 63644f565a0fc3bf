import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, readonly, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Questions } from '@app/blocks/questions';
import { dayText } from '@app/services/dates';
import { latest } from '@app/services/latest';
import { Preferences } from '@app/services/server/preferences';
import { post } from '@app/services/server/request';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { FleetUser, UserDeletion } from './user';

/** Adds a fleet manager to the company, or edits one. */
@Component({
  selector: 'app-userform',
  imports: [ChoiceFieldComponent, formParts, IonButton, PopupComponent],
  template: `
    <app-popup [heading]="edited() ? 'Edit user' : 'Add user'">
      <form id="user" [formRoot]="user">
        <app-input label="User name" autocomplete="off" [formField]="user.userName" />
        <app-input
          label="Password"
          type="password"
          autocomplete="new-password"
          [hint]="edited() ? 'What you type becomes the password' : ''"
          [formField]="user.password"
        />
        <app-input label="First name" [formField]="user.firstName" />
        <app-input label="E-mail" type="email" [formField]="user.email" />
        <app-input label="Contact number" type="tel" [formField]="user.contact" />
        <app-input label="Address line 1" [formField]="user.address1" />
        <app-input label="Address line 2" [formField]="user.address2" />
        <app-input label="City" [formField]="user.city" />
        <app-choice-field
          label="Country"
          [placeholder]="edited()?.countryName || 'Select country'"
          [choices]="countries"
          [formField]="user.country"
        />
      </form>
      @if (edited() && rights.may('Delete')) {
        <ion-button foot fill="outline" color="danger" (click)="delete(edited()!)">Delete</ion-button>
      }
      <ion-button foot type="submit" form="user" [disabled]="user().submitting()">Save</ion-button>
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
export class UserformComponent {
  private readonly answers = inject(Answers);
  private readonly deletion = inject(UserDeletion);
  readonly popup = inject<Popup<'added' | 'updated' | 'deleted'>>(Popup);
  private readonly preferences = inject(Preferences);
  private readonly questions = inject(Questions);
  private readonly session = inject(Session);
  protected readonly rights = inject(Rights);

  /** The user to edit carries the mark `submit`; without it the form adds one. */
  readonly value = input<FleetUser & { submit?: string }>();
  protected readonly edited = computed(() => (this.value()?.submit === 'available' ? this.value() : undefined));

  protected readonly countries = latest(() => this.preferences.words('Countries'), []);
  private readonly countryCodes = latest(() => this.preferences.record<Record<string, string>>('CountryCode'), {});

  private readonly draft = linkedSignal(() => {
    const user = this.edited();
    const text = (field: keyof FleetUser) => String(user?.[field] ?? '');
    return {
      userName: text('emailAddress'),
      password: '',
      firstName: text('userName'),
      email: text('fax'),
      contact: text('contact'),
      address1: text('addressLine1'),
      address2: text('addressLine2'),
      city: text('addressCity'),
      country: text('countryName'),
    };
  });

  protected readonly user = form(
    this.draft,
    entry => {
      // It says whom the server is to change.
      readonly(entry.userName, () => !!this.edited());
      required(entry.userName);
      required(entry.password);
      required(entry.firstName);
      required(entry.email);
      required(entry.contact);
      required(entry.address1);
      required(entry.address2);
      required(entry.city);
      required(entry.country);
    },
    { submission: { action: () => (this.edited() ? this.update() : this.add()) } },
  );

  private async add() {
    const entry = this.draft();
    const record = {
      userName: entry.userName,
      password: entry.password,
      firstName: entry.firstName,
      categoryrole: 'fleetmanager',
      useraddress1: entry.address1,
      useraddress2: entry.address2,
      userExpiryDate: nextYear(),
      userCity: entry.city,
      contactNo: entry.contact,
      userCountry: this.countryCodes.value()[entry.country],
      emailId: entry.email,
      ...this.place(),
    };
    const isAdded = await this.answers.tell(post('/global/newFleetCreation', record), {
      accepted: { persisted: 'User added succesfully' },
      refused: { 'User Already Available': 'User already exists' },
      by: 'toast',
      refusedBy: 'alert',
    });
    if (isAdded) await this.popup.close('added');
  }

  private async update() {
    const entry = this.draft();
    const record = {
      userName: entry.userName,
      pwd: entry.password,
      firstName: entry.firstName,
      categoryrole: 'fleetmanager',
      addressLine1: entry.address1,
      addressLine2: entry.address2,
      userExpiryDate: nextYear(),
      addressCity: entry.city,
      contact: entry.contact,
      countryCode: this.countryCodes.value()[entry.country],
      fax: entry.email,
      ...this.place(),
      oldCategoryRole: 'fleetmanager',
    };
    const isUpdated = await this.answers.tell(post('/user/update/user', record), {
      accepted: 'successfully updated',
      refused: 'Contact support team',
      silence: 'Contact support team',
      by: 'toast',
    });
    if (isUpdated) await this.popup.close('updated');
  }

  protected async delete(user: FleetUser) {
    const isSure = await this.questions.ask({ header: ' delete', message: 'Are you sure you want to delete?' });
    if (isSure && (await this.deletion.delete(user, 'fleetmanager'))) await this.popup.close('deleted');
  }

  private place() {
    const companyId = this.session.text('corpId');
    return { userPrivileges: 'Level1', companyId, branchId: companyId, applicationType: 'false' };
  }
}

function nextYear() {
  const today = new Date();
  return dayText(new Date(today.getFullYear() + 1, today.getMonth(), today.getDate()));
}
