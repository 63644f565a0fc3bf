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
  /** Address of the country's SMS gateway, with places for the number and the text. */
  smsAPI?: string | null;
  /** Stands before the code, encoded already. */
  OTPmessage?: string | null;
  countryCode: string;
  entryPoint: string;
}

/** The login with a phone number and a code sent to it. A number that has no account leads to the sign-up. */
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
      @if (codeIsOut()) {
        <app-input appCodeField label="Code" inputmode="numeric" autocomplete="one-time-code" [formField]="login.otp" />
      }
      <p role="alert">{{ problem() }}</p>
      <ion-button type="submit" expand="block" [disabled]="login().submitting() || countries.loading()">
        {{ codeIsOut() ? 'Log in' : 'Send code' }}
      </ion-button>
      @if (codeIsOut()) {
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
    () => this.preferences.record<Record<string, CountrySettings>>('CountrySettings', everyCompany),
    {},
  );
  private readonly code = new OneTimeCode();

  protected readonly countryList = computed(() => Object.keys(this.countries.value()));
  /** Begins in India, or where the service is to be had. */
  private readonly draft = linkedSignal<string[], { country: string; compName: string; otp: string }>({
    source: this.countryList,
    computation: (offered, before) => {
      const draft = before?.value ?? { country: 'India', compName: '', otp: '' };
      return offered.includes(draft.country) ? draft : { ...draft, country: offered[0] ?? draft.country };
    },
  });

  protected readonly login = form(this.draft, {
    submission: { action: () => (this.codeIsOut() ? this.verifyOTPMethod() : this.generateOTP()) },
  });

  protected readonly problem = signal('');
  protected readonly country = computed(() => this.countries.value()[this.draft().country]);
  protected readonly codeIsOut = computed(() => !!this.code.sentTo());

  /** Whether a code is to go out as soon as the countries are there. */
  private readonly isWaiting = signal(false);

  constructor() {
    effect(() => this.code.keepFor(this.draft().compName));
    effect(() => {
      if (!this.isWaiting() || this.countries.loading()) return;
      this.isWaiting.set(false);
      untracked(() => void (this.country() ? this.generateOTP() : this.problem.set(noResponseText)));
    });
  }

  protected async generateOTP() {
    const { compName: number } = this.draft();
    const country = this.country();
    this.problem.set('');
    if (!number) return this.dialogs.presentAlert('Phone_Number', 'Please enter valid phone number');
    if (!country) {
      this.countries.reload();
      return this.isWaiting.set(true);
    }
    if (environment.app.testPhoneNumbers.includes(number)) return this.enter(number, country);
    this.login.otp().reset('');
    await this.code.send(number, code => this.sendOTP(number, code, country));
  }

  /** Gateways answer as they like, many of them unreadably from here: whatever comes counts as sent. */
  private async sendOTP(number: string, code: number, { smsAPI, OTPmessage }: CountrySettings) {
    if (!smsAPI) {
      this.problem.set('No codes can be sent in this country yet.');
      return false;
    }
    const url = smsAPI
      .replace('smsAPIMobileNumber', () => encodeURIComponent(number))
      .replace('smsAPIMessageContent', () => (OTPmessage ?? '') + encodeURIComponent(code));
    await this.serverActions.withLoader(this.server.text(getExternal(url)));
    void this.dialogs.presentToast('Enter your Otp');
    return true;
  }

  private async verifyOTPMethod() {
    const { compName: number, otp } = this.draft();
    const country = this.country();
    this.problem.set('');
    if (!otp) return this.dialogs.presentAlert('OTP', 'Please enter the OTP');
    if (!this.code.isRight(number, otp) || !country?.entryPoint) {
      return this.dialogs.presentAlert('OTP', 'Invalid OTP', 'refusal');
    }
    await this.enter(number, country);
  }

  private async enter(number: string, country: CountrySettings) {
    const endLoading = await this.dialogs.presentLoader();
    this.problem.set(await this.findAccount(number, country).finally(endLoading));
  }

  /**
   * Begins the session or the sign-up, or tells why not. An account keeps the number it was created with as its id; the
   * server knows which newer numbers lead to it.
   */
  private async findAccount(number: string, { entryPoint }: CountrySettings) {
    const { session } = this;
    const answer = await firstValueFrom(this.server.plainText(get(`/login/checkcompany${pathSegments(number)}`)));
    if (!answer) return noResponseText;
    session.write('entryPoint', entryPoint);
    const [account, newNumber] = answer === 'Unchanged' ? [number] : [answer, number];
    const credentials = { username: account, corpid: account, password: account };
    const { accepted, failed } = await this.fleetSession.ask(credentials, 'mobile', 'vts_mobile');
    // An account may be called "City Refuse", so its name alone tells of no trouble.
    if (failed || (!accepted && looksLikeError(answer))) return noResponseText;
    if (accepted) this.fleetSession.begin(accepted, credentials, newNumber);
    else {
      session.write('PhoneNumber', account);
      await this.router.navigateByUrl('/tabs-login/dashboard/add-company');
    }
    return '';
  }
}
