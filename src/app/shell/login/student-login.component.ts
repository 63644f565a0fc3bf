/*
 * Logs a parent in with two submissions of one form: the first checks the phone number with the
 * server and has a code texted, the second checks the typed code and loads the school that the
 * session is built from. Both steps share `oneTimeCode`, and `isCodeSent`, which is derived from
 * it, decides which step a submit runs and what the template shows. Unusable responses end up in
 * `errorMessage`, while refusals and a wrong code appear as a toast.
 */
import { Component, computed, effect, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { environment } from '@env/environment';
import { ServerActions } from '@app/blocks/server-actions';
import { FocusFirstEmpty } from '@app/blocks/form/focus-first-empty';
import { formParts } from '@app/blocks/form/form-parts';
import { get } from '@app/services/server/request';
import { logUnexpectedResponse, Server } from '@app/services/server/server';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { FleetSession } from '@app/services/session/fleet-session';
import { PushRegistration } from '@app/services/session/push-registration';
import { Session } from '@app/services/session/session';
import { Progress } from '@app/services/progress';
import { CodeField } from './code-field';
import { OneTimeCode } from './one-time-code';

/**
 * An entry of the list from `/parentapp/login`. `startSession` uses only the first one, and only
 * if it has a `companyId`.
 */
export interface ParentSession {
  /** Names of the menu entries that the parent may open, as a JSON string. */
  mainmenu?: string | null;
  logo: string;
  companyId: string;
  entryPoint: string;
}

/** Login form for parents. They use the phone number that the school has on file and a code sent by SMS. */
@Component({
  selector: 'app-student-login',
  imports: [CodeField, FocusFirstEmpty, formParts, IonButton],
  template: `
    <form appFocusFirstEmpty ignoreUnsaved [formRoot]="login">
      <app-input label="Mobile number" type="tel" autocomplete="tel-national" [formField]="login.mobileNo" />
      @if (isCodeSent()) {
        <app-input appCodeField label="Code" inputmode="numeric" autocomplete="one-time-code" [formField]="login.otp" />
      }
      <p role="alert">{{ errorMessage() }}</p>
      <ion-button type="submit" expand="block">
        {{ isCodeSent() ? 'Verify' : 'Send OTP' }}
      </ion-button>
      @if (isCodeSent()) {
        <ion-button type="button" fill="clear" (click)="sendOtp(login.mobileNo().value())">Send a new code</ion-button>
      }
    </form>
  `,
  styleUrl: './login-form.css',
})
export class StudentLoginComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly fleetSession = inject(FleetSession);
  private readonly pushRegistration = inject(PushRegistration);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly progress = inject(Progress);

  private readonly oneTimeCode = new OneTimeCode();
  private readonly formValue = signal({ mobileNo: '', otp: '' });

  protected readonly login = form(this.formValue, { submission: { action: () => this.loginSubmit() } });

  protected readonly errorMessage = signal('');
  protected readonly isCodeSent = computed(() => !!this.oneTimeCode.phoneNumberWithCode());

  constructor() {
    // Runs once at the start and again after edits to either field, since both share `formValue`.
    // Typing the code therefore passes the same number again.
    effect(() => this.oneTimeCode.invalidateForOtherNumber(this.formValue().mobileNo));
  }

  private async loginSubmit() {
    // Read both fields once, before the first `await`. The number that gets checked is then also
    // the one that gets the code, even if the user edits the field meanwhile.
    const { mobileNo: phoneNumber, otp: typedCode } = this.formValue();
    this.errorMessage.set('');
    if (!this.isCodeSent()) await this.checkUser(phoneNumber);
    else if (this.oneTimeCode.verify(phoneNumber, typedCode)) await this.startSession(phoneNumber);
    else await this.dialogs.presentToast('Otp is wrong, try again', 'error');
  }

  /** Sends a code if the phone number belongs to a parent. */
  private async checkUser(phoneNumber: string) {
    // Stops before any request. An empty field has length 0, and ten digits with a space in
    // between have length 11, so both get the toast.
    if (phoneNumber.length !== 10) return this.dialogs.presentToast('Enter 10 digits PhoneNumber');
    const request = get('/parentapp/checkUser', { parentId: phoneNumber });
    const response = await this.progress.track(this.server.send(request));
    if (!response.isUsable) return this.errorMessage.set(noResponseText);
    // The text has to match exactly. A reply such as "available" counts as neither answer: it's
    // logged, and the user sees the same toast as for a refusal.
    const isParent = response.text === 'Available';
    const isKnownRefusal = response.text === 'Not Available';
    if (!isParent && !isKnownRefusal) logUnexpectedResponse(request, response.value, '"Available"');
    if (!isParent) return this.dialogs.presentToast('Enter a Valid PhoneNumber', 'error');
    await this.sendOtp(phoneNumber);
  }

  protected async sendOtp(phoneNumber: string) {
    // This method also runs for "Send a new code", when the field may still hold digits from the
    // previous message.
    this.login.otp().reset('');
    this.errorMessage.set('');
    const testAccount = environment.app.parentTestAccounts.find(({ mobileNo }) => mobileNo === phoneNumber);
    // `send` gets the delivery as a callback, whose boolean result says whether the server
    // confirmed the message. The last argument is `undefined` for numbers that aren't in the list.
    await this.oneTimeCode.send(phoneNumber, code => this.deliverCode(phoneNumber, code), testAccount?.code);
  }

  /**
   * Asks the server to text the code to the parent. Returns whether the server confirmed it, and shows an error if it
   * didn't.
   */
  private async deliverCode(phoneNumber: string, code: number) {
    const request = get('/parentapp/otp', { message: `your otp is ${code}`, contact: phoneNumber });
    const response = await this.serverActions.withLoader(this.server.send(request));
    if (!response.isUsable) {
      this.errorMessage.set(noResponseText);
      return false;
    }
    const isSent = response.text === 'sent';
    const isKnownRefusal = response.text === 'failed';
    if (!isSent && !isKnownRefusal) logUnexpectedResponse(request, response.value, '"sent"');
    // Don't wait for the toast, so that the caller learns about the refusal without delay.
    if (!isSent) void this.dialogs.presentToast('Enter a valid phonenumber to login', 'error');
    return isSent;
  }

  /** Loads the parent's school and starts the session. If the response contains no school, we show an error instead. */
  private async startSession(phoneNumber: string) {
    const request = get('/parentapp/login', { parentId: phoneNumber });
    const schools = await this.progress.track(this.server.loadList<ParentSession>(request));
    const school = schools?.[0];
    // Covers a missing list, an empty one and an entry without an ID. This has to come before
    // `tearDown`, so that a failed load leaves the current session as it is.
    if (!school?.companyId) return this.errorMessage.set(noResponseText);
    this.fleetSession.tearDown();
    this.session.begin(buildStoredSession(phoneNumber, school));
    // Not awaited, so the dashboard opens without waiting for the registration.
    void this.pushRegistration.pushNotificationConfig();
    await this.router.navigateByUrl('/student-dashboard', { replaceUrl: true });
  }
}

/** Builds the session data for a parent, keyed as in the browser's storage. */
function buildStoredSession(phoneNumber: string, { mainmenu: menuNames, logo, companyId: schoolId }: ParentSession) {
  return {
    userName: phoneNumber,
    mainMenu: menuNames || ['Log out'],
    companyLogo: logo,
    corpId: schoolId,
    // PDFs show the logo stored under this ID.
    pdfDownloadLogo: schoolId,
    AppName: 'Parent App',
    login: 'true',
  };
}
