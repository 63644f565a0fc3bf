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
import { get, getExternal, pathSegments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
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
  /** The text before the code, already URL-encoded. */
  OTPmessage?: string | null;
  countryCode: string;
  entryPoint: string;
}

/** The login with a phone number and a code from an SMS. A number without an account leads to the sign-up. */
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
  private readonly code = new OneTimeCode();

  protected readonly countryList = computed(() => Object.keys(this.countries.value()));
  /** Preselects India, or the first country if the service isn't available there. */
  private readonly draft = linkedSignal<string[], { country: string; compName: string; otp: string }>({
    source: this.countryList,
    computation: (offered, before) => {
      const draft = before?.value ?? { country: 'India', compName: '', otp: '' };
      return offered.includes(draft.country) ? draft : { ...draft, country: offered[0] ?? draft.country };
    },
  });

  protected readonly login = form(this.draft, {
    submission: { action: () => (this.isCodeSent() ? this.verifyOTPMethod() : this.generateOTP()) },
  });

  protected readonly errorMessage = signal('');
  protected readonly country = computed(() => this.countries.value()[this.draft().country]);
  protected readonly isCodeSent = computed(() => !!this.code.sentTo());

  /** Whether to send a code as soon as the countries have loaded. */
  private readonly shouldSendCode = signal(false);

  constructor() {
    effect(() => this.code.keepFor(this.draft().compName));
    effect(() => {
      if (!this.shouldSendCode() || this.countries.loading()) return;
      this.shouldSendCode.set(false);
      untracked(() => void (this.country() ? this.generateOTP() : this.errorMessage.set(noResponseText)));
    });
  }

  protected async generateOTP() {
    const { compName: number } = this.draft();
    const country = this.country();
    this.errorMessage.set('');
    if (!number) return this.dialogs.presentAlert('Phone_Number', 'Please enter valid phone number');
    if (!country) {
      this.countries.reload();
      return this.shouldSendCode.set(true);
    }
    if (environment.app.testPhoneNumbers.includes(number)) return this.logIn(number, country);
    this.login.otp().reset('');
    await this.code.send(number, code => this.sendOTP(number, code, country));
  }

  /**
   * Returns whether the code was sent. Every response of the gateway counts as success, because each gateway has its
   * own format, and browsers can't read many of them (CORS).
   */
  private async sendOTP(number: string, code: number, { smsAPI, OTPmessage }: CountrySettings) {
    if (!smsAPI) {
      this.errorMessage.set('No codes can be sent in this country yet.');
      return false;
    }
    const url = smsAPI
      .replace('smsAPIMobileNumber', () => encodeURIComponent(number))
      .replace('smsAPIMessageContent', () => (OTPmessage ?? '') + encodeURIComponent(code));
    await this.serverActions.withLoader(this.server.loadText(getExternal(url)));
    void this.dialogs.presentToast('Enter your Otp');
    return true;
  }

  private async verifyOTPMethod() {
    const { compName: number, otp } = this.draft();
    const country = this.country();
    this.errorMessage.set('');
    if (!otp) return this.dialogs.presentAlert('OTP', 'Please enter the OTP');
    if (!this.code.isRight(number, otp) || !country?.entryPoint) {
      return this.dialogs.presentAlert('OTP', 'Invalid OTP', 'refusal');
    }
    await this.logIn(number, country);
  }

  private async logIn(number: string, country: CountrySettings) {
    const endLoading = await this.dialogs.presentLoader();
    this.errorMessage.set(await this.startSessionOrSignUp(number, country).finally(endLoading));
  }

  /**
   * Starts the session or the sign-up. Returns an error message, or an empty string on success. The id of an account is
   * the phone number it was created with; the server finds it by a newer number too.
   */
  private async startSessionOrSignUp(number: string, { entryPoint }: CountrySettings) {
    const { session } = this;
    const answer = await firstValueFrom(this.server.loadPlainText(get(`/login/checkcompany${pathSegments(number)}`)));
    if (!answer) return noResponseText;
    session.write('entryPoint', entryPoint);
    const [account, newNumber] = answer === 'Unchanged' ? [number] : [answer, number];
    const credentials = { username: account, corpid: account, password: account };
    const { accepted, failed } = await this.fleetSession.sendCredentials(credentials, 'mobile', 'vts_mobile');
    // Only a response without an account can be an error message: an account may be called "City Refuse".
    if (failed || (!accepted && looksLikeError(answer))) return noResponseText;
    if (accepted) this.fleetSession.begin(accepted, credentials, newNumber);
    else {
      session.write('PhoneNumber', account);
      await this.router.navigateByUrl('/tabs-login/dashboard/add-company');
    }
    return '';
  }
}
