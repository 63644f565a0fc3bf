import { Component, inject, input } from '@angular/core';
import { readonly, required } from '@angular/forms/signals';
import { Popup } from '@app/blocks/popup/popup';
import { Editable, ifExisting, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { mustNotContainCommas } from '@app/components/vehicle-registration/vehicle-registration';
import { countryName } from '@app/services/countries.service';
import { toIsoDate } from '@app/services/dates';
import { serverResource, isKnownToBeEmpty } from '@app/services/server-resource';
import { Preferences } from '@app/services/server/preferences';
import { post } from '@app/services/server/request';
import { buildUserUpdateRequest } from '@app/services/server/user-change';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { FleetUser, createUserDeletion } from './user';

/** Form to add or edit a fleet manager. */
@Component({
  selector: 'app-userform',
  imports: [recordParts],
  template: `
    @let entries = user.entries;
    <app-record-form popup noun="user" [subject]="user.editedRecord()?.emailAddress" [record]="user">
      <app-input label="User name" autocapitalize="none" autocomplete="off" [formField]="entries.userName" />
      @if (!getOwnPasswordSubstitute(user.editedRecord())) {
        <app-input
          label="Password"
          type="password"
          autocomplete="new-password"
          [hint]="user.editedRecord() ? 'This replaces the user’s current password' : ''"
          [formField]="entries.password"
        />
      }
      <app-input label="First name" [formField]="entries.firstName" />
      <app-input label="E-mail" type="email" [formField]="entries.email" />
      <app-input label="Contact number" type="tel" [formField]="entries.contact" />
      <app-input label="Address line 1" [formField]="entries.address1" />
      <app-input label="Address line 2" [formField]="entries.address2" />
      <app-input label="City" [formField]="entries.city" />
      <app-choice-field
        label="Country"
        placeholder="Select country"
        [choices]="countries"
        [formField]="entries.country"
      />
    </app-record-form>
  `,
})
export class UserformComponent {
  private readonly popup = inject<Popup<string>>(Popup);
  private readonly preferences = inject(Preferences);
  private readonly rights = inject(Rights);
  private readonly session = inject(Session);

  /** The fleet manager to edit. Not set when adding a new one. */
  readonly value = input<Editable<FleetUser>>();

  protected readonly countries = serverResource(() => this.preferences.loadChoices('Countries'), []);
  private readonly countryCodes = serverResource(
    () => this.preferences.loadRecord<Record<string, string>>('CountryCode'),
    {},
  );

  /**
   * In editions where users log in with a code, returns the text to send in place of a password when they edit their
   * own account. Otherwise returns `undefined`.
   */
  protected getOwnPasswordSubstitute(user?: FleetUser) {
    const isOwnAccount = user?.emailAddress === this.session.user().userId;
    return isOwnAccount ? this.session.passwordSubstitute() : undefined;
  }

  protected readonly user = recordForm({
    waitFor: this.countryCodes,
    editedRecord: () => ifExisting(this.value()),
    defaults: () => ({
      userName: '',
      password: '',
      firstName: '',
      email: '',
      contact: '',
      address1: '',
      address2: '',
      city: '',
      country: '',
    }),
    fromRecord: (user: FleetUser) => ({
      userName: user.emailAddress,
      password: this.getOwnPasswordSubstitute(user) ?? '',
      firstName: user.userName,
      email: user.fax,
      address1: user.addressLine1,
      address2: user.addressLine2,
      city: user.addressCity,
      country: countryName(user.countryName ?? '', this.countryCodes.value()),
    }),
    optionalFields: ['country'],
    allowMissingStoredValues: true,
    rules: ({ userName, password, country }, isMissingInRecord) => {
      const isNewUser = () => !ifExisting(this.value());
      // Existing users can't be renamed, because the server identifies them by their user name.
      readonly(userName, () => !isNewUser());
      mustNotContainCommas(userName, isNewUser);
      // Required for existing users too, because saving replaces the password on the server.
      required(password);
      required(country, { when: () => !isKnownToBeEmpty(this.countries) && !isMissingInRecord('country') });
    },
    request: (formValue, editedUser) => {
      const { companyId } = this.session.user();
      const user = {
        userName: formValue.userName,
        password: formValue.password,
        firstName: formValue.firstName,
        categoryrole: 'fleetmanager',
        useraddress1: formValue.address1,
        useraddress2: formValue.address2,
        userExpiryDate: getDateInOneYear(),
        userCity: formValue.city,
        contactNo: formValue.contact,
        userCountry: this.countryCodes.value()[formValue.country],
        emailId: formValue.email,
        userPrivileges: 'Level1',
        companyId,
        branchId: companyId,
        applicationType: 'false',
      };
      return editedUser ? buildUserUpdateRequest(user) : post('/global/newFleetCreation', user);
    },
    successResponse: { persisted: 'User added succesfully' },
    refusalMessages: { 'User Already Available': 'User already exists' },
    showMessageAs: 'toast',
    showRefusalAs: 'alert',
    optionsWhenEditing: {
      successResponse: 'successfully updated',
      refusalMessages: 'Contact support team',
      showRefusalAs: 'toast',
    },
    afterSaving: async (_, { userName, password }) => {
      // If users change their own password, update it in the session too. Some actions ask for the password again and
      // compare it with this one.
      if (userName === this.session.user().userId) this.session.storageVariable.password = password;
      await this.popup.close('saved');
    },
    removal: {
      when: () => this.rights.can('Delete'),
      confirmation: { header: ' delete', message: 'Are you sure you want to delete?' },
      deletion: createUserDeletion({ roleName: 'fleetmanager' }),
    },
  });
}

function getDateInOneYear() {
  const today = new Date();
  return toIsoDate(new Date(today.getFullYear() + 1, today.getMonth(), today.getDate()));
}
