import { Component, DestroyRef, inject, signal } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { ChunkErrorComponent } from '@app/blocks/chunk-error/chunk-error.component';
import { setPageTitle } from '@app/blocks/page/page-title';
import { ExitQuestion } from '@app/services/exit-question';
import { reloadApp } from '@app/services/page-unload';
import { FleetSession } from '@app/services/session/fleet-session';
import { phoneLayout } from '@app/services/phone/device';
import { useDemoServer } from '@app/services/server/demo-server';
import { everyCompany, Preferences } from '@app/services/server/preferences';
import { Session } from '@app/services/session/session';
import { isNewer } from '@app/services/versions';
import { PasswordLoginComponent } from './password-login.component';
import { PhoneLoginComponent } from './phone-login.component';
import { StudentLoginComponent } from './student-login.component';

/** Login page for fleet users and parents. The edition determines which login form it shows. */
@Component({
  selector: 'app-login',
  imports: [ChunkErrorComponent, PasswordLoginComponent, PhoneLoginComponent, RouterLink, StudentLoginComponent],
  templateUrl: './login.page.html',
  styleUrl: '../../../theme/login-page.css',
})
export class LoginPage {
  private readonly preferences = inject(Preferences);
  private readonly router = inject(Router);
  private readonly session = inject(Session);

  protected readonly appName = environment.app.appName;
  protected readonly edition = edition();
  protected readonly bgImage = environment.app.bgImage && `url(${JSON.stringify(environment.app.bgImage)})`;
  protected readonly dealerPortal = environment.host.dealerPortal;
  protected readonly logo = signal(environment.app.loginImgUrl);
  protected readonly serverName = signal('Click here for Demo!');
  protected readonly showDemoUrl =
    edition().offersDemo && !!environment.host.demo && location.origin !== environment.host.noDemoOrigin;

  constructor() {
    setPageTitle(() => 'Log in');
    void inject(FleetSession).prepareLogin();
    if (!phoneLayout.matches) void this.reloadIfOutdated();
    inject(ExitQuestion).askOnBackButton();
    this.redirectDealers();
  }

  /**
   * On the dealer portal, redirects to the dealer login, unless the user came here through the portal's "User" link.
   */
  private redirectDealers() {
    const isDealerPortal = !!this.dealerPortal && location.hostname === this.dealerPortal;
    const hasChosenThisLogin = !!this.router.currentNavigation()?.extras.state?.['isChosen'];
    if (!isDealerPortal || hasChosenThisLogin) return;
    const redirectTimer = setTimeout(() => void this.router.navigateByUrl('/tabs-login/dealarlogin/login'), 1000);
    inject(DestroyRef).onDestroy(() => clearTimeout(redirectTimer));
  }

  /** Reloads the web app once if the server announces a newer build than the last one seen in this browser. */
  private async reloadIfOutdated() {
    const versions = await firstValueFrom(this.preferences.loadChoices('TrackVersion_yrw', everyCompany));
    const latestVersion = versions?.[0];
    const hasLoggedInMeanwhile = this.session.getText('login') === 'true';
    if (latestVersion === undefined || hasLoggedInMeanwhile) return;

    const lastSeenVersion = this.session.getText('TrackVersionYrw') ?? latestVersion;
    this.session.write('TrackVersionYrw', latestVersion);
    if (isNewer(latestVersion, lastSeenVersion)) reloadApp();
  }

  /** Switches between the live server and the demo server. */
  protected change_demo() {
    const isOnDemoServer = this.serverName().includes('Live');
    // `useDemoServer` only changes the URLs in memory, so reloading takes us back to the live servers.
    if (isOnDemoServer) return reloadApp();
    this.session.clear();
    this.serverName.set('Go Back to Live!');
    this.logo.set('assets/loginLogo/demo-logo.svg');
    useDemoServer();
  }
}
