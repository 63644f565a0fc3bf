import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { FocusFirstEmpty } from '@app/blocks/form/focus-first-empty';
import { formParts } from '@app/blocks/form/form-parts';
import { Popups } from '@app/blocks/popup/popups';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { FleetSession } from '@app/services/session/fleet-session';
import { Session } from '@app/services/session/session';
import { Progress } from '@app/services/progress';

@Component({
  selector: 'app-password-login',
  imports: [FocusFirstEmpty, formParts, IonButton],
  template: `
    <form appFocusFirstEmpty ignoreUnsaved [formRoot]="login">
      <app-input label="User id" autocapitalize="none" autocomplete="username" [formField]="login.compName" />
      <app-input label="Company id" autocapitalize="none" autocomplete="organization" [formField]="login.compId" />
      <app-input label="Password" type="password" autocomplete="current-password" [formField]="login.password" />
      <label class="tick"><input type="checkbox" [formField]="login.checked" /> Remember me</label>
      <p role="alert">{{ errorMessage() }}</p>
      <ion-button type="submit" expand="block">Log in</ion-button>
      <ion-button type="button" fill="clear" (click)="openFpassModal()">Forgot password?</ion-button>
    </form>
  `,
  styleUrl: './login-form.css',
})
export class PasswordLoginComponent {
  private readonly dialogs = inject(Dialogs);
  private readonly fleetSession = inject(FleetSession);
  private readonly popups = inject(Popups);
  private readonly session = inject(Session);
  private readonly progress = inject(Progress);

  protected readonly errorMessage = signal('');

  /** The form's values. `compName` is the user ID, and `compId` the company ID. */
  private readonly formValue = signal(this.readRememberedLogin());

  protected readonly login = form(
    this.formValue,
    fields => {
      required(fields.compName);
      required(fields.compId);
      required(fields.password);
    },
    { submission: { action: () => this.submitLogin() } },
  );

  protected async openFpassModal() {
    const { ForgotpassModalPage } = await this.progress.track(import('./forgotpass-modal.page'));
    await this.popups.open(ForgotpassModalPage);
  }

  private readRememberedLogin() {
    const rememberedLogin = this.session.getRemembered('rememberMe') ?? noRememberedLogin;
    const { compName: userId = '', corpid: companyId = '', checked = false } = rememberedLogin;
    return { compName: userId, compId: companyId, password: '', checked };
  }

  private async submitLogin() {
    this.errorMessage.set('');
    const hideLoader = await this.dialogs.presentLoader();
    const errorMessage = await this.startSession().finally(hideLoader);
    this.errorMessage.set(errorMessage);
  }

  /** Logs in and starts the session. Returns an error message, or `noError`. */
  private async startSession() {
    const { compName: typedUserId, compId: typedCompanyId, password, checked: shouldRemember } = this.formValue();
    const userId = typedUserId.trim();
    const companyId = typedCompanyId.trim();
    const credentials = { username: userId, corpid: companyId, password };
    const result = await this.fleetSession.sendCredentials(credentials);
    if (result.outcome === 'noUsableResponse') return noResponseText;
    if (result.outcome === 'refused') return 'The user id, company id or password is incorrect.';

    const rememberedLogin = shouldRemember ? { compName: userId, corpid: companyId, checked: true } : noRememberedLogin;
    this.session.remember('rememberMe', rememberedLogin);
    this.fleetSession.begin(result.loginResponse, credentials);
    return noError;
  }
}

const noError = '';
const noRememberedLogin = { compName: '', corpid: '', checked: false };
