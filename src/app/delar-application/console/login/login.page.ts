import { Component, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { Router, RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { firstValueFrom } from 'rxjs';
import { environment } from '@env/environment';
import { FocusFirstEmpty } from '@app/blocks/form/focus-first-empty';
import { formParts } from '@app/blocks/form/form-parts';
import { Popups } from '@app/blocks/popup/popups';
import { setPageTitle } from '@app/blocks/page/page-title';
import { Dialogs } from '@app/services/dialogs';
import { DealerSession } from '@app/services/session/dealer-session';
import { FleetSession } from '@app/services/session/fleet-session';
import { DealerLogin } from '@app/services/session/login-response';
import { wasRedirectedByGuard } from '@app/services/session/guards';
import { Session } from '@app/services/session/session';
import { post } from '@app/services/server/request';
import { logUnexpectedResponse, Reply, Server } from '@app/services/server/server';
import { ForgotpassdealerComponent } from './forgotpassdealer.component';

/** Error messages to show, keyed by the text that the server sends when it rejects a login. */
const refusalMessages: Record<string, string> = {
  Invalid: 'Invalid User name and password',
  'Invalid User': 'Invalid User name and password',
  Update: 'Get Lastest Application',
  Error: 'Something Wrong Please Contact Support Team',
};

const noResponseMessage = 'Please check your internet connection!';

/** User ID of a partner who lands on the "eSIM activation" page after logging in, not on the dashboard. */
const partnerUserName = 'brenk-sa';

@Component({
  selector: 'app-login',
  imports: [FocusFirstEmpty, formParts, IonButton, RouterLink],
  templateUrl: './login.page.html',
  styleUrl: '../../../../theme/login-page.css',
})
export class LoginPage {
  private readonly dialogs = inject(Dialogs);
  private readonly dealerSession = inject(DealerSession);
  private readonly popups = inject(Popups);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  protected readonly background = environment.app.bgImage && `url(${JSON.stringify(environment.app.bgImage)})`;
  protected readonly logo = environment.app.loginImgUrl;
  /**
   * Whether to show the "User login" link for fleet users. We hide it on the dealer portal, where the page already has
   * a "User" link at the top.
   */
  protected readonly hasUserLoginLink = location.hostname !== environment.host.dealerPortal;

  private readonly rememberedUserName = this.session.getRemembered('dealerrememberme')?.dealercomp;
  /**
   * Whether the user is back on the login page because reloading the app ended their session. Logging out would have
   * cleared `companySuffix`, so if it's still stored, they didn't log out.
   */
  protected readonly isReloaded =
    wasRedirectedByGuard() && !!this.rememberedUserName && !!this.session.getText('companySuffix');

  private readonly entries = signal({ userName: this.rememberedUserName ?? '', password: '' });

  protected readonly login = form(this.entries, { submission: { action: () => this.logIn() } });

  constructor() {
    setPageTitle(() => 'Dealer login');
    void inject(FleetSession).prepareLogin();
  }

  protected recoverPassword() {
    void this.popups.open(ForgotpassdealerComponent);
  }

  private async logIn() {
    const { password } = this.entries();
    const userName = this.entries().userName.trim();
    if (!userName) return this.dialogs.presentToast('User id and password is empty');

    const hideLoader = await this.dialogs.presentLoader();
    try {
      const request = post('/global/checkAuthenticateDealer', { userId: userName, password, version: 'v2' });
      const reply = await firstValueFrom(this.server.send<DealerLogin>(request));
      const errorMessage = findLoginError(reply);
      const isUnexpected = reply.value !== undefined && errorMessage === noResponseMessage;
      if (isUnexpected) logUnexpectedResponse(request, reply.value, 'a record with "userId"');
      if (errorMessage) void this.dialogs.presentToast(errorMessage, 'error');
      else await this.startSession(userName, password, reply.value as DealerLogin);
    } finally {
      await hideLoader();
    }
  }

  /** Starts the dealer's session and navigates to their start page. */
  private async startSession(userName: string, password: string, loginResponse: DealerLogin) {
    this.session.remember('dealerrememberme', { dealercomp: userName });
    this.dealerSession.begin(loginResponse, password);
    const isPartner = userName.toLowerCase() === partnerUserName;
    const firstPage = isPartner ? '/tabs-login/esim-dealer-detail' : '/tabs-login/new-dashboard';
    // Replace the login page in the history. Otherwise, the back button could log the dealer out.
    await this.router.navigateByUrl(firstPage, { replaceUrl: true });
  }
}

/** Returns the error message to show, or `undefined` if the login succeeded. */
function findLoginError(reply: Reply<DealerLogin>) {
  if (!reply.isUsable) return noResponseMessage;
  const refusalMessage = refusalMessages[reply.text];
  if (refusalMessage) return refusalMessage;
  return reply.value.userId ? undefined : noResponseMessage;
}
