import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { automaticRedirect } from '@app/services/session/guards';
import { Home } from '@app/services/session/home';
import { Session } from '@app/services/session/session';
import { findStartPage, initialPageKey } from './start-page';
import { TripLinks } from './trip-links';

/** Opens the right page after the app starts, a fleet user logs in, or anyone logs out. */
@Injectable({ providedIn: 'root' })
export class StartPageNavigator {
  private readonly home = inject(Home);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly tripLinks = inject(TripLinks);

  openStartPage(isAuthenticated: boolean) {
    const startPage = findStartPage({
      isAuthenticated,
      loginOfThisTab: this.session.getRemembered('login'),
      loginOfThisBrowser: this.session.getText('login'),
      initialPage: this.session.getText(initialPageKey),
      edition: edition(),
      currentPath: location.hash.slice(1),
      isSharedLinkSite: this.tripLinks.isSharedLinkSite,
      isDevelopmentHost: location.hostname === environment.host.localDev,
      wasDealerSession: this.wasDealerSession(),
      hasSignUpNumber: !!this.session.getText('PhoneNumber'),
      homePath: this.home.route(),
    });
    if (!startPage) return;
    const { path, replaceUrl } = startPage;
    // Mark this as an automatic redirect. Otherwise, opening the login page could end the stored session, which another
    // tab may be using.
    const { state: redirectMark } = automaticRedirect;
    void this.router.navigateByUrl(path, { replaceUrl, state: redirectMark });
  }

  /**
   * Fetches the user's start page setting and stores it for the next time the start page opens. Skipped for shared
   * trips and dealers, and if the user has picked a start page on this device.
   */
  async loadStartPageSetting() {
    const { userId, companyId } = this.session.user();
    const hasChosenStartPage = !!this.session.getText('ownStartPage');
    const usesTripLink = !!this.tripLinks.linkKey || this.tripLinks.isSharedLinkSite;
    if (!userId || hasChosenStartPage || usesTripLink || this.wasDealerSession()) return;

    const request = post('/user/branch/InitialPageuser', { userId, companyId });
    const initialPage = await firstValueFrom(this.server.loadPlainText(request));
    if (initialPage) this.session.write(initialPageKey, initialPage);
  }

  /**
   * Whether the last session was a dealer's. Reloading the page ends a dealer's session, but leaves `companySuffix` in
   * the storage.
   */
  private wasDealerSession() {
    return !this.session.getData('loginData') && !!this.session.getText('companySuffix');
  }
}
