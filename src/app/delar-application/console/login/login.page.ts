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
import { hasFallenBack } from '@app/services/session/guards';
import { Session } from '@app/services/session/session';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { ForgotpassdealerComponent } from './forgotpassdealer.component';

/** Messages for the user, by the text with which the server refuses a login. */
const refusals: Record<string, string> = {
  Invalid: 'Invalid User name and password',
  'Invalid User': 'Invalid User name and password',
  Update: 'Get Lastest Application',
  Error: 'Something Wrong Please Contact Support Team',
};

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
  /** Whether the page links to the login for fleet users. The dealer portal doesn't, because it is only for dealers. */
  protected readonly leadsToUserLogin = location.hostname !== environment.host.dealerPortal;

  private readonly remembered = this.session.getRemembered('dealerrememberme')?.dealercomp;
  /** Whether the session has ended because the user reloaded the page. After a log-out the storage would be empty. */
  protected readonly isReloaded = hasFallenBack() && !!this.remembered && !!this.session.getText('companySuffix');

  private readonly entry = signal({ userName: this.remembered ?? '', password: '' });

  protected readonly login = form(this.entry, { submission: { action: () => this.logIn() } });

  constructor() {
    setPageTitle(() => 'Dealer login');
    void inject(FleetSession).enterLogin();
  }

  protected recoverPassword() {
    void this.popups.open(ForgotpassdealerComponent);
  }

  private async logIn() {
    const { userName: typed, password } = this.entry();
    const userName = typed.trim();
    if (!userName) return this.dialogs.presentToast('User id and password is empty');
    const endLoading = await this.dialogs.presentLoader();
    try {
      const refusal = await this.enter(userName, password);
      if (refusal) void this.dialogs.presentToast(refusal, 'refusal');
    } finally {
      await endLoading();
    }
  }

  /** Logs in and opens the dealer's first page. Returns a message for the user if the login fails. */
  private async enter(userName: string, password: string) {
    const request = post('/global/checkAuthenticateDealer', { userId: userName, password, version: 'v2' });
    const reply = await firstValueFrom(this.server.send<DealerLogin>(request));
    const refusal = reply.isUsable && refusals[reply.text];
    if (refusal || !reply.isUsable || !reply.value.userId) return refusal || 'Please check your internet connection!';
    this.session.remember('dealerrememberme', { dealercomp: userName });
    this.dealerSession.begin(reply.value, password);
    const isPartner = userName.toLowerCase() === 'brenk-sa';
    const home = isPartner ? '/tabs-login/esim-dealer-detail' : '/tabs-login/new-dashboard';
    // Replace the login page in the history, because going back to it would end the session.
    await this.router.navigateByUrl(home, { replaceUrl: true });
    return undefined;
  }
}
