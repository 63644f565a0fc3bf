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
      <p role="alert">{{ refusal() }}</p>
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

  protected readonly refusal = signal('');

  private readonly draft = signal(this.readRememberedLogin());

  protected readonly login = form(
    this.draft,
    entry => {
      required(entry.compName);
      required(entry.compId);
      required(entry.password);
    },
    { submission: { action: () => this.submitLogin() } },
  );

  protected async openFpassModal() {
    const { ForgotpassModalPage } = await this.progress.track(import('./forgotpass-modal.page'));
    await this.popups.open(ForgotpassModalPage);
  }

  private readRememberedLogin() {
    const { compName = '', corpid = '', checked = false } = this.session.getRemembered('rememberMe') ?? {};
    return { compName, compId: corpid, password: '', checked };
  }

  private async submitLogin() {
    this.refusal.set('');
    const endLoading = await this.dialogs.presentLoader();
    this.refusal.set(await this.logIn().finally(endLoading));
  }

  /** Logs in and starts the session. Returns an error message, or an empty string on success. */
  private async logIn() {
    const { password, checked } = this.draft();
    const [compName, compId] = [this.draft().compName.trim(), this.draft().compId.trim()];
    const credentials = { username: compName, corpid: compId, password };
    const { accepted, failed } = await this.fleetSession.sendCredentials(credentials);
    if (failed) return noResponseText;
    if (!accepted) return 'The user id, company id or password is incorrect.';
    this.session.remember('rememberMe', checked ? { compName, corpid: compId, checked } : emptyLogin);
    this.fleetSession.begin(accepted, credentials);
    return '';
  }
}

const emptyLogin = { compName: '', corpid: '', checked: false };
