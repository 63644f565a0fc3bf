import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { form, readonly, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { forkJoin, map } from 'rxjs';
import { edition } from '@env/editions';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { buildDocumentBody } from '@app/blocks/document-field/document-body';
import { DocumentFieldComponent } from '@app/blocks/document-field/document-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { findChangedEntries } from '@app/blocks/form/changed-entries';
import { PageComponent } from '@app/blocks/page/page.component';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { everyCompany, Preferences } from '@app/services/server/preferences';
import { post, put } from '@app/services/server/request';
import { isEmptyResponse, Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { ProfileConfig } from './profile-config';

interface Profile {
  /** User name for logging in. The e-mail address is in `fax`. */
  emailAddress: string;
  company_companyId?: string;
  firstName?: string;
  lastName?: string;
  contactNo?: string | number;
  /** The e-mail address, despite the name. */
  fax?: string;
  addressLine1?: string;
  addressLine2?: string;
  addressCity?: string;
  countryCode?: string;
  addressId?: string | number;
  /** Only sent to users who can change the company's logo. */
  logo?: string;
  userPasswd?: string;
}

interface LoadedProfile {
  profile: Profile;
  /** Password to send if the user doesn't enter a new one. `undefined` if they have to enter one. */
  currentPassword?: string;
  /** Country name, or `undefined` if we don't know the name for the profile's country code. */
  country?: string;
}

type ProfileFormValue = ReturnType<typeof toFormValue>;

function toFormValue({ profile, country = '' }: Partial<LoadedProfile> = {}) {
  const userName = profile?.emailAddress ?? '';
  // The server stores the e-mail address as the fax number.
  const emailStoredAsFax = profile?.fax ?? '';
  return {
    userName,
    password: '',
    compId: profile?.company_companyId ?? '',
    firstName: profile?.firstName ?? '',
    lastName: profile?.lastName ?? '',
    addressLine1: profile?.addressLine1 ?? '',
    contactNo: String(profile?.contactNo ?? ''),
    email: emailStoredAsFax,
    addressLine2: profile?.addressLine2 ?? '',
    country,
    city: profile?.addressCity ?? '',
  };
}

/** Fallback for when the server doesn't send any country names. */
const defaultCountryNames = { IN: 'India', MY: 'Malaysia', SG: 'Singapore', SA: 'Saudi Arabia', EG: 'Egypt' };

/** `countryNames` maps codes to names. It's `null` if they couldn't be loaded. */
function findCountryName(countryCode: string, countryNames: Record<string, string> | null): string | undefined {
  const hasNoTable = isEmptyResponse(countryNames);
  const namesByCode: Record<string, string | undefined> = hasNoTable ? defaultCountryNames : (countryNames ?? {});
  return namesByCode[countryCode];
}

const logoTypes = ['image/png', 'image/jpeg'];

/** Lets users edit their own profile. Some users can also upload a new company logo. */
@Component({
  selector: 'app-profile',
  imports: [ResourceStatusComponent, ChoiceFieldComponent, DocumentFieldComponent, formParts, IonButton, PageComponent],
  template: `
    <app-page heading="Company profile" width="reading">
      <app-resource-status [resource]="[loadedProfile, countryCodes]">
        <form class="panel" [formRoot]="profile">
          <app-field-group heading="User">
            <app-input label="User name" [formField]="profile.userName" />
            <app-input label="Company id" [formField]="profile.compId" />
            <app-input label="First name" [formField]="profile.firstName" />
            <app-input label="Last name" [formField]="profile.lastName" />
            <app-input label="Contact number" type="tel" [formField]="profile.contactNo" />
            <app-input label="E-mail" type="email" [formField]="profile.email" />
            @if (!passwordSubstitute()) {
              <app-input
                label="Password"
                type="password"
                autocomplete="new-password"
                [hint]="
                  currentPassword()
                    ? 'Enter a new password, or leave this empty to keep the current one.'
                    : 'Enter a new password, or your current one to keep it.'
                "
                [formField]="profile.password"
              />
            }
          </app-field-group>
          <app-field-group heading="Address">
            <app-input label="Address line 1" [formField]="profile.addressLine1" />
            <app-input label="Address line 2" [formField]="profile.addressLine2" />
            <app-input label="City" [formField]="profile.city" />
            <app-choice-field
              label="Country"
              [placeholder]="countryPlaceholder()"
              [choices]="countries"
              [formField]="profile.country"
            />
          </app-field-group>
          @if (mayChangeLogo()) {
            <app-field-group heading="Logo">
              <app-document-field
                label="New logo"
                [hint]="'PNG or JPEG' + (showsLogo ? '. It will appear after your next login.' : '')"
                [accept]="logoTypes.join()"
                [(value)]="newLogoFile"
              />
            </app-field-group>
          }
          <footer><ion-button type="submit">Save</ion-button></footer>
        </form>
      </app-resource-status>
    </app-page>
  `,
})
export class ProfileComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly preferences = inject(Preferences);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly config = inject(ProfileConfig);

  protected readonly countries = serverResource(() => this.preferences.loadChoices('Countries'), []);
  /** Country codes, keyed by country name. */
  protected readonly countryCodes = serverResource(
    () => this.preferences.loadRecord<Record<string, string>>('CountryCode'),
    {},
  );
  protected readonly countryPlaceholder = computed(() => {
    const codesByName = this.countryCodes.value();
    const nameOfIndia = Object.keys(codesByName).find(name => codesByName[name] === 'IN');
    return nameOfIndia ?? 'select country';
  });

  /** Sent instead of a password for users who log in with a code. `undefined` for everyone else. */
  protected readonly passwordSubstitute = this.session.passwordSubstitute;

  protected readonly loadedProfile = serverResource<LoadedProfile | undefined>(() => this.getProfile(), undefined);

  /** The loaded profile's `currentPassword`, or the new one that the user has just saved. Never shown on the screen. */
  protected readonly currentPassword = linkedSignal(() => this.loadedProfile.value()?.currentPassword);

  /** Form values without the user's unsaved changes. */
  private readonly savedFormValue = linkedSignal(() => toFormValue(this.loadedProfile.value()));
  /** Current form values. Reloading the profile keeps the user's unsaved changes. */
  private readonly formValue = linkedSignal<ProfileFormValue, ProfileFormValue>({
    source: this.savedFormValue,
    computation: (savedFormValue, previous) => {
      const userChanges = previous ? findChangedEntries(previous.value, previous.source) : {};
      return { ...savedFormValue, ...userChanges };
    },
  });

  protected readonly profile = form(
    this.formValue,
    fields => {
      readonly(fields.userName);
      readonly(fields.compId);
      required(fields.userName);
      required(fields.password, {
        when: () => !this.currentPassword(),
        message: 'Please enter your current password, or a new one',
      });
      // Fields that are empty in the stored profile can stay empty, because dealers create companies without an e-mail
      // address, for example.
      for (const name of ['firstName', 'contactNo', 'email', 'addressLine2', 'city'] as const) {
        const wasFilledIn = () => !!toFormValue(this.loadedProfile.value())[name];
        required(fields[name], { when: wasFilledIn });
      }
    },
    { submission: { action: () => this.save() } },
  );

  protected readonly logoTypes = logoTypes;
  protected readonly showsLogo = edition().logo === 'company';
  protected readonly mayChangeLogo = computed(() => 'logo' in (this.loadedProfile.value()?.profile ?? {}));
  protected readonly newLogoFile = signal<File | undefined>(undefined);

  private getProfile() {
    const { companyId, userId } = this.session.user();
    return forkJoin([
      this.server.loadRecord<Profile>(post('/user/getUserDetails', { companyId, userName: userId }), {
        requiredField: 'emailAddress',
      }),
      this.preferences.loadRecord<Record<string, string>>('codeToCountry', everyCompany),
    ]).pipe(
      map(([profile, countryNames]) => {
        if (!profile) return null;
        return {
          profile,
          currentPassword: this.findCurrentPassword(profile),
          country: findCountryName(profile.countryCode ?? '', countryNames),
        };
      }),
    );
  }

  private findCurrentPassword(profile: Profile) {
    const storedPassword = this.config.emptyPasswordKeepsCurrent ? profile.userPasswd : undefined;
    return this.passwordSubstitute() ?? storedPassword;
  }

  private async save() {
    const newLogoFile = this.newLogoFile();
    if (newLogoFile && !logoTypes.includes(newLogoFile.type)) {
      await this.dialogs.presentToast('Please choose a PNG or JPEG picture', 'error');
      return;
    }
    // We're about to send the whole profile, so refresh it first. Otherwise we'd undo changes that another user has
    // made in the meantime.
    const isProfileFresh = await this.serverActions.ensureFresh(this.loadedProfile);
    if (!isProfileFresh) return;

    const formValue = this.formValue();
    const contactError = this.findContactError(formValue.contactNo);
    if (contactError) {
      await this.dialogs.presentToast(contactError, 'error');
      return;
    }

    const password = formValue.password || this.currentPassword();
    const request = post('/user/set/userdetail', this.buildUserDetails(formValue, password));
    const isSaved = await this.serverActions.submit(request, {
      successResponse: 'successfully Updated',
      showMessageAs: 'toast',
      isIdempotent: true,
    });
    if (!isSaved) return;

    this.session.storageVariable.password = password;
    // If the user saves again before the profile has reloaded and leaves the password empty, we have to send the new
    // password, not the old one.
    if (this.config.emptyPasswordKeepsCurrent) this.currentPassword.set(password);
    this.resetForm(formValue);
    if (newLogoFile) await this.uploadLogo(newLogoFile);
    this.loadedProfile.reload();
  }

  private findContactError(contactNumber: string) {
    const { contactLength } = this.config;
    const isValid = contactLength === undefined || contactNumber.length === contactLength;
    return isValid ? undefined : `Oops!.. Contact Number should be ${contactLength} digits`;
  }

  /** Makes the saved values the form's new baseline, and clears the password field. */
  private resetForm(savedFormValue: ProfileFormValue) {
    this.savedFormValue.set({ ...savedFormValue, password: '' });
    this.profile().reset(this.savedFormValue());
  }

  private buildUserDetails(formValue: ProfileFormValue, password: string | undefined) {
    const { profile, country = '' } = this.loadedProfile.value()!;
    const { email: emailStoredAsFax } = formValue;
    const { addressId } = profile;
    // The profile's country may be missing from the list of countries, so keep its code unless the user has picked
    // another country.
    const isSameCountry = formValue.country === country;
    return {
      firstName: formValue.firstName,
      lastName: formValue.lastName,
      userName: formValue.userName,
      companyId: this.session.user().companyId,
      userPassword: password,
      countryCode: isSameCountry ? profile.countryCode : this.countryCodes.value()[formValue.country],
      addressLine1: formValue.addressLine1,
      addressLine2: formValue.addressLine2,
      fax: emailStoredAsFax,
      contact: formValue.contactNo,
      addressId: addressId && String(addressId),
      addressCity: formValue.city,
    };
  }

  /** Uploads the file, then sets it as the company's logo. */
  private async uploadLogo(logoFile: File) {
    const uploadRequest = put('/site/insert/s3', buildDocumentBody({ file: logoFile }, 'Company'));
    const isStored = await this.serverActions.submit(uploadRequest, {
      successResponse: { Success: 'Logo Uploaded successfully!' },
      refusalMessages: reason => `The logo was not saved: ${reason}`,
      showMessageAs: 'toast',
      isIdempotent: true,
    });
    if (!isStored) return;
    const company = { suffix: this.session.getText('companySuffix'), logoUrl: logoFile.name };
    // Any usable response counts as success here, even `null`. Without one, the file stays selected so the user can try
    // again.
    const anyResponse = { isSuccess: () => true, message: noMessage, allowsNullResponse: true };
    const isRegistered = await this.serverActions.submit(post('/global/updatesuperAdminlogo', company), {
      successResponse: anyResponse,
      showMessageAs: 'toast',
      isIdempotent: true,
    });
    if (isRegistered) this.newLogoFile.set(undefined);
  }
}
