import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { form, readonly, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { forkJoin, map } from 'rxjs';
import { edition } from '@env/editions';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { documentBody } from '@app/blocks/document-field/document-body';
import { DocumentFieldComponent } from '@app/blocks/document-field/document-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { changedEntries } from '@app/blocks/form/changed-entries';
import { PageComponent } from '@app/blocks/page/page.component';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { everyCompany, Preferences } from '@app/services/server/preferences';
import { post, put } from '@app/services/server/request';
import { isEmptyResponse, Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { ProfileWay } from './profile-way';

interface Profile {
  /** What the user logs in with. */
  emailAddress: string;
  company_companyId?: string;
  firstName?: string;
  lastName?: string;
  contactNo?: string | number;
  /** The e-mail address. */
  fax?: string;
  addressLine1?: string;
  addressLine2?: string;
  addressCity?: string;
  countryCode?: string;
  addressId?: string | number;
  /** Only who has the key may change the company's logo. */
  logo?: string;
  userPasswd?: string;
}

interface Loaded {
  profile: Profile;
  /** By its name. */
  country?: string;
}

type Entries = ReturnType<typeof entriesOf>;

function entriesOf({ profile, country = '' }: Partial<Loaded> = {}) {
  return {
    userName: profile?.emailAddress ?? '',
    password: '',
    compId: profile?.company_companyId ?? '',
    firstName: profile?.firstName ?? '',
    lastName: profile?.lastName ?? '',
    addressLine1: profile?.addressLine1 ?? '',
    contactNo: String(profile?.contactNo ?? ''),
    email: profile?.fax ?? '',
    addressLine2: profile?.addressLine2 ?? '',
    country,
    city: profile?.addressCity ?? '',
  };
}

/** For where the server has no table of its own. */
const commonCountries = { IN: 'India', MY: 'Malaysia', SG: 'Singapore', SA: 'Saudi Arabia', EG: 'Egypt' };

const pictures = ['image/png', 'image/jpeg'];

/** The details of the user who is logged in, and the company's logo. */
@Component({
  selector: 'app-profile',
  imports: [ResourceStatusComponent, ChoiceFieldComponent, DocumentFieldComponent, formParts, IonButton, PageComponent],
  template: `
    <app-page heading="Company profile" width="reading">
      <app-resource-status [of]="[loaded, countryCodes]">
        <form class="panel" [formRoot]="profile">
          <app-field-group heading="User">
            <app-input label="User name" [formField]="profile.userName" />
            <app-input label="Company id" [formField]="profile.compId" />
            <app-input label="First name" [formField]="profile.firstName" />
            <app-input label="Last name" [formField]="profile.lastName" />
            <app-input label="Contact number" type="tel" [formField]="profile.contactNo" />
            <app-input label="E-mail" type="email" [formField]="profile.email" />
            @if (!standInPassword()) {
              <app-input
                label="Password"
                type="password"
                autocomplete="new-password"
                [hint]="
                  present()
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
              [placeholder]="home()"
              [choices]="countries"
              [formField]="profile.country"
            />
          </app-field-group>
          @if (mayChangeLogo()) {
            <app-field-group heading="Logo">
              <app-document-field
                label="New logo"
                [hint]="'PNG or JPEG' + (showsLogo ? '. It will appear after your next login.' : '')"
                [accept]="pictures.join()"
                [(value)]="logo"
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
  private readonly way = inject(ProfileWay);

  protected readonly countries = serverResource(() => this.preferences.choices('Countries'), []);
  protected readonly countryCodes = serverResource(
    () => this.preferences.record<Record<string, string>>('CountryCode'),
    {},
  );
  protected readonly home = computed(
    () => Object.entries(this.countryCodes.value()).find(([, code]) => code === 'IN')?.[0] ?? 'select country',
  );

  protected readonly standInPassword = this.session.passwordSubstitute;

  /** The profile, with the country's name. */
  protected readonly loaded = serverResource<Loaded | undefined>(() => this.getProfile(), undefined);

  /** The server sends the password along. It stays only where it is sent back, and is never shown. */
  protected readonly present = linkedSignal(() => this.loaded.value()?.profile.userPasswd);

  /** What the fields hold where nobody has typed. */
  private readonly stored = linkedSignal(() => entriesOf(this.loaded.value()));
  /** What is typed stays when the profile comes again. */
  private readonly draft = linkedSignal<Entries, Entries>({
    source: this.stored,
    computation: (stored, before) => ({ ...stored, ...(before && changedEntries(before.value, before.source)) }),
  });

  protected readonly profile = form(
    this.draft,
    entry => {
      readonly(entry.userName);
      readonly(entry.compId);
      required(entry.userName);
      required(entry.password, {
        when: () => !this.present(),
        message: 'Please enter your current password, or a new one',
      });
      // What the stored profile lacks may stay empty: dealers create companies without an e-mail address.
      for (const name of ['firstName', 'contactNo', 'email', 'addressLine2', 'city'] as const)
        required(entry[name], { when: () => !!entriesOf(this.loaded.value())[name] });
    },
    { submission: { action: () => this.save() } },
  );

  protected readonly pictures = pictures;
  protected readonly showsLogo = edition().logo === 'company';
  protected readonly mayChangeLogo = computed(() => 'logo' in (this.loaded.value()?.profile ?? {}));
  protected readonly logo = signal<File | undefined>(undefined);

  private getProfile() {
    const { companyId, userId } = this.session.user();
    return forkJoin([
      this.server.record<Profile>(post('/user/getUserDetails', { companyId, userName: userId }), 'emailAddress'),
      this.preferences.record<Record<string, string>>('codeToCountry', everyCompany),
    ]).pipe(
      map(([profile, names]) => {
        if (!profile) return null;
        const countryNames: Record<string, string | undefined> = isEmptyResponse(names)
          ? commonCountries
          : { ...names };
        const userPasswd = this.standInPassword() ?? (this.way.keepsPassword ? profile.userPasswd : undefined);
        return { profile: { ...profile, userPasswd }, country: countryNames[profile.countryCode ?? ''] };
      }),
    );
  }

  private async save() {
    const logo = this.logo();
    if (logo && !pictures.includes(logo.type)) {
      await this.dialogs.presentToast('Please choose a PNG or JPEG picture', 'refusal');
      return;
    }
    // Others may have changed what nobody has touched here.
    if (!(await this.serverActions.ensureFresh(this.loaded))) return;
    const entry = this.draft();
    const { contactLength = entry.contactNo.length, keepsPassword } = this.way;
    if (entry.contactNo.length !== contactLength) {
      await this.dialogs.presentToast(`Oops!.. Contact Number should be ${contactLength} digits`, 'refusal');
      return;
    }
    const password = entry.password || this.present();
    const { profile, country = '' } = this.loaded.value()!;
    const { addressId } = profile;
    const record = {
      firstName: entry.firstName,
      lastName: entry.lastName,
      userName: entry.userName,
      companyId: this.session.user().companyId,
      userPassword: password,
      // A code without a name stays as it is.
      countryCode: entry.country === country ? profile.countryCode : this.countryCodes.value()[entry.country],
      addressLine1: entry.addressLine1,
      addressLine2: entry.addressLine2,
      fax: entry.email,
      contact: entry.contactNo,
      addressId: addressId && String(addressId),
      addressCity: entry.city,
    };
    const isSaved = await this.serverActions.submit(post('/user/set/userdetail', record), {
      accepted: 'successfully Updated',
      showAs: 'toast',
      safeToRepeat: true,
    });
    if (!isSaved) return;
    this.session.storageVariable.password = password;
    if (keepsPassword) this.present.set(password);
    this.stored.set({ ...entry, password: '' });
    this.profile().reset(this.stored());
    if (logo) await this.upload(logo);
    this.loaded.reload();
  }

  private async upload(logo: File) {
    const isStored = await this.serverActions.submit(put('/site/insert/s3', documentBody({ file: logo }, 'Company')), {
      accepted: { Success: 'Logo Uploaded successfully!' },
      refused: reason => `The logo was not saved: ${reason}`,
      showAs: 'toast',
      safeToRepeat: true,
    });
    if (!isStored) return;
    const registration = { suffix: this.session.text('companySuffix'), logoUrl: logo.name };
    // Any answer will do; without one the company keeps its former logo.
    const isRegistered = await this.serverActions.submit(post('/global/updatesuperAdminlogo', registration), {
      accepted: { isSuccess: () => true, message: '', acceptsNull: true },
      showAs: 'toast',
      safeToRepeat: true,
    });
    if (isRegistered) this.logo.set(undefined);
  }
}
