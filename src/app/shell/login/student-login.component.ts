import { Component, computed, effect, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { environment } from '@env/environment';
import { ServerActions } from '@app/blocks/server-actions';
import { FocusFirstEmpty } from '@app/blocks/form/focus-first-empty';
import { formParts } from '@app/blocks/form/form-parts';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { FleetSession } from '@app/services/session/fleet-session';
import { PushRegistration } from '@app/services/session/push-registration';
import { Session } from '@app/services/session/session';
import { Progress } from '@app/services/progress';
import { CodeField } from './code-field';
import { OneTimeCode } from './one-time-code';

export interface ParentSession {
  /** The names of the allowed menu entries, as JSON. */
  mainmenu?: string | null;
  logo: string;
  companyId: string;
  entryPoint: string;
}

/** The login of parents, with the phone number that the school has on file and a code from an SMS. */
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
  private readonly push = inject(PushRegistration);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly progress = inject(Progress);

  private readonly code = new OneTimeCode();
  private readonly draft = signal({ mobileNo: '', otp: '' });

  protected readonly login = form(this.draft, { submission: { action: () => this.loginSubmit() } });

  protected readonly errorMessage = signal('');
  protected readonly isCodeSent = computed(() => !!this.code.sentTo());

  constructor() {
    effect(() => this.code.keepFor(this.draft().mobileNo));
  }

  private async loginSubmit() {
    const { mobileNo: number, otp } = this.draft();
    this.errorMessage.set('');
    if (!this.isCodeSent()) await this.checkUser(number);
    else if (this.code.isRight(number, otp)) await this.startSession(number);
    else await this.dialogs.presentToast('Otp is wrong, try again', 'refusal');
  }

  private async checkUser(number: string) {
    if (number.length !== 10) return this.dialogs.presentToast('Enter 10 digits PhoneNumber');
    const answer = await this.progress.track(this.server.send(get('/parentapp/checkUser', { parentId: number })));
    if (!answer.isUsable) return this.errorMessage.set(noResponseText);
    await (answer.text === 'Available'
      ? this.sendOtp(number)
      : this.dialogs.presentToast('Enter a Valid PhoneNumber', 'refusal'));
  }

  protected async sendOtp(number: string) {
    this.login.otp().reset('');
    const fixedCode = environment.app.parentTestAccounts.find(({ mobileNo }) => mobileNo === number)?.code;
    this.errorMessage.set('');
    await this.code.send(
      number,
      async code => {
        const request = get('/parentapp/otp', { message: `your otp is ${code}`, contact: number });
        const answer = await this.serverActions.withLoader(this.server.send(request));
        if (answer.isUsable && answer.text === 'sent') return true;
        if (answer.isUsable) void this.dialogs.presentToast('Enter a valid phonenumber to login', 'refusal');
        else this.errorMessage.set(noResponseText);
        return false;
      },
      fixedCode,
    );
  }

  /** Loads the parent's school and starts the session. Without a school, every page would be empty. */
  private async startSession(number: string) {
    const answer = await this.progress.track(
      this.server.loadList<ParentSession>(get('/parentapp/login', { parentId: number })),
    );
    if (!answer?.[0]?.companyId) return this.errorMessage.set(noResponseText);
    const [{ mainmenu: mainMenu, logo: companyLogo, companyId: corpId }] = answer;
    this.fleetSession.leave();
    this.session.begin({
      userName: number,
      mainMenu: mainMenu || ['Log out'],
      companyLogo,
      corpId,
      pdfDownloadLogo: corpId,
      AppName: 'Parent App',
      login: 'true',
    });
    void this.push.pushNotificationConfig();
    await this.router.navigateByUrl('/student-dashboard', { replaceUrl: true });
  }
}
