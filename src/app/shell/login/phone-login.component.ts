import { Component, computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import { form } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { firstValueFrom } from 'rxjs';
import { environment } from '@env/environment';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { ServerActions } from '@app/blocks/server-actions';
import { FocusFirstEmpty } from '@app/blocks/form/focus-first-empty';
import { formParts } from '@app/blocks/form/form-parts';
import { looksLikeError } from '@app/services/server/response-meaning';
import { get, getExternal, toPathSegments } from '@app/services/server/request';
import { logUnexpectedResponse, Server } from '@app/services/server/server';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { FleetSession } from '@app/services/session/fleet-session';
import { serverResource } from '@app/services/server-resource';
import { everyCompany, Preferences } from '@app/services/server/preferences';
import { Session } from '@app/services/session/session';
import { CodeField } from './code-field';
import { OneTimeCode } from './one-time-code';

export interface CountrySettings {
  /** URL of the country's SMS gateway, with placeholders for the phone number and the message. */
  smsAPI?: string | null;
  /** The SMS text that precedes the code, already URL-encoded. */
  OTPmessage?: string | null;
  countryCode: string;
  entryPoint: string;
}

/** Login form for a phone number and a code sent by SMS. If the number has no account, the sign-up opens. */
@Component({
  selector: 'app-phone-login',
  imports: [ChoiceFieldComponent, CodeField, FocusFirstEmpty, formParts, IonButton],
  template: `
    <form appFocusFirstEmpty ignoreUnsaved [formRoot]="login">
      @if (countryList().length > 1) {
        <app-choice-field label="Country" [choices]="countryList()" [formField]="login.country" />
      }
      <app-input
        type="tel"
        autocomplete="tel-national"
        [label]="'Phone number ' + (country()?.countryCode ?? '')"
        [formField]="login.compName"
      />
      @if (isCodeSent()) {
        <app-input appCodeField label="Code" inputmode="numeric" autocomplete="one-time-code" [formField]="login.otp" />
      }
      <p role="alert">{{ errorMessage() }}</p>
      <ion-button type="submit" expand="block" [disabled]="login().submitting() || countries.loading()">
        {{ isCodeSent() ? 'Log in' : 'Send code' }}
      </ion-button>
      @if (isCodeSent()) {
        <ion-button type="button" fill="clear" (click)="generateOTP()">Send a new code</ion-button>
      }
    </form>
  `,
  styleUrl: './login-form.css',
})
export class PhoneLoginComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly fleetSession = inject(FleetSession);
  private readonly preferences = inject(Preferences);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  protected readonly countries = serverResource(
    () => this.preferences.loadRecord<Record<string, CountrySettings>>('CountrySettings', everyCompany),
    {},
  );
  private readonly oneTimeCode = new OneTimeCode();

  protected readonly countryList = computed(() => Object.keys(this.countries.value()));
  /**
   * The form's values; `compName` is the phone number. India is preselected, or the first country if India isn't on the
   * list.
   */
  private readonly formValue = linkedSignal<string[], { country: string; compName: string; otp: string }>({
    source: this.countryList,
    computation: (countryNames, previous) => {
      const formValue = previous?.value ?? { country: 'India', compName: '', otp: '' };
      if (!countryNames.length || countryNames.includes(formValue.country)) return formValue;
      return { ...formValue, country: countryNames[0] };
    },
  });

  protected readonly login = form(this.formValue, {
    submission: { action: () => (this.isCodeSent() ? this.verifyOTPMethod() : this.generateOTP()) },
  });

  protected readonly errorMessage = signal('');
  private readonly phoneNumber = computed(() => this.formValue().compName);
  protected readonly country = computed(() => this.countries.value()[this.formValue().country]);
  protected readonly isCodeSent = computed(() => !!this.oneTimeCode.phoneNumberWithCode());

  /**
   * Whether to send a code once the countries have reloaded, because the user asked for one while the list was empty.
   */
  private readonly sendsCodeAfterLoading = signal(false);

  constructor() {
    effect(() => this.oneTimeCode.invalidateForOtherNumber(this.phoneNumber()));
    effect(() => {
      if (!this.sendsCodeAfterLoading() || this.countries.loading()) return;
      this.sendsCodeAfterLoading.set(false);
      untracked(() => {
        if (this.country()) void this.generateOTP();
        else this.errorMessage.set(noResponseText);
      });
    });
  }

  /** Sends a new code to the phone number. Test accounts log in without a code. */
  protected async generateOTP() {
    const phoneNumber = this.phoneNumber();
    const country = this.country();
    this.errorMessage.set('');
    if (!phoneNumber) return this.dialogs.presentAlert('Phone_Number', 'Please enter valid phone number');
    if (!country) {
      this.countries.reload();
      this.sendsCodeAfterLoading.set(true);
      return;
    }
    const isTestAccount = environment.app.testPhoneNumbers.includes(phoneNumber);
    if (isTestAccount) return this.submitLogin(phoneNumber, country);

    this.login.otp().reset('');
    await this.oneTimeCode.send(phoneNumber, code => this.sendOTP(phoneNumber, code, country));
  }

  /** Texts the code to the user. Only returns `false` if the country has no SMS gateway. */
  private async sendOTP(phoneNumber: string, code: number, country: CountrySettings) {
    const { smsAPI: gatewayUrl, OTPmessage: encodedText } = country;
    if (!gatewayUrl) {
      this.errorMessage.set('No codes can be sent in this country yet.');
      return false;
    }
    const encodedMessage = (encodedText ?? '') + encodeURIComponent(code);
    // Pass functions to `replace`, because "$" has a special meaning in replacement strings.
    const url = gatewayUrl
      .replace('smsAPIMobileNumber', () => encodeURIComponent(phoneNumber))
      .replace('smsAPIMessageContent', () => encodedMessage);
    await this.serverActions.withLoader(this.server.loadText(getExternal(url)));
    void this.dialogs.presentToast('Enter your Otp');
    // We can't tell whether the gateway has sent the SMS: each one has its own response format, and CORS often keeps
    // browsers from reading the response. So assume that it worked.
    return true;
  }

  private async verifyOTPMethod() {
    const phoneNumber = this.phoneNumber();
    const { otp: typedCode } = this.formValue();
    const country = this.country();
    this.errorMessage.set('');
    if (!typedCode) return this.dialogs.presentAlert('OTP', 'Please enter the OTP');
    const isCodeCorrect = this.oneTimeCode.verify(phoneNumber, typedCode);
    if (!isCodeCorrect || !country?.entryPoint) return this.dialogs.presentAlert('OTP', 'Invalid OTP', 'error');
    await this.submitLogin(phoneNumber, country);
  }

  private async submitLogin(phoneNumber: string, country: CountrySettings) {
    const hideLoader = await this.dialogs.presentLoader();
    const errorMessage = await this.startSessionOrSignUp(phoneNumber, country).finally(hideLoader);
    this.errorMessage.set(errorMessage);
  }

  /** Logs the user in, or starts the sign-up if the number has no account. Returns an error message, or `noError`. */
  private async startSessionOrSignUp(phoneNumber: string, country: CountrySettings): Promise<string> {
    const request = get(`/login/checkcompany${toPathSegments(phoneNumber)}`);
    const response = await firstValueFrom(this.server.loadPlainText(request));
    if (!response) return noResponseText;

    // The server responds with the account's ID if that isn't the phone number itself, e.g. because the number has
    // changed since the account was created.
    const hasNumberChanged = response !== 'Unchanged';
    const accountId = hasNumberChanged ? response : phoneNumber;
    // Accounts that log in with a code have no password. The server expects their ID instead.
    const passwordSubstitute = accountId;
    const credentials = { username: accountId, corpid: accountId, password: passwordSubstitute };
    this.session.write('entryPoint', country.entryPoint);
    const result = await this.fleetSession.sendCredentials(credentials);
    if (result.outcome === 'noUsableResponse') return noResponseText;
    if (result.outcome === 'accepted') {
      this.fleetSession.begin(result.loginResponse, credentials, hasNumberChanged ? phoneNumber : undefined);
      return noError;
    }

    // The login was refused, so the response probably wasn't an account ID.
    if (hasNumberChanged) logUnexpectedResponse(request, response, '"Unchanged" or the id of an account');

    // Only check for an error text once the login has been refused, because an account ID can look like one (e.g. "City
    // Refuse").
    const couldNotCheckNumber = looksLikeError(response);
    if (couldNotCheckNumber) return noResponseText;

    // Users may also type a leading zero, or the country code with or without its "+", but accounts have ten-digit
    // numbers.
    const digits = phoneNumber.replace(/\D/g, '');
    const prefix = [String(country.countryCode).replace('+', ''), '0'].find(prefix => digits.startsWith(prefix));
    if (prefix && digits.length === prefix.length + 10)
      return this.startSessionOrSignUp(digits.slice(prefix.length), country);

    await this.startSignUp(accountId);
    return noError;
  }

  private startSignUp(phoneNumber: string) {
    this.session.write('PhoneNumber', phoneNumber);
    return this.router.navigateByUrl('/tabs-login/dashboard/add-company');
  }
}

const noError = '';
