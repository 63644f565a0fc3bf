import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { fallback } from '@app/services/session/guards';
import { Home } from '@app/services/session/home';
import { Session } from '@app/services/session/session';
import { startPage } from './start-page';
import { TripLinks } from './trip-links';

/** Opens the right page after the app starts or the user logs in or out. */
@Injectable({ providedIn: 'root' })
export class StartPages {
  private readonly home = inject(Home);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly tripLinks = inject(TripLinks);

  open(state: boolean) {
    const { session } = this;
    const start = startPage({
      state,
      sessionLogin: session.getRemembered('login'),
      localLogin: session.getText('login'),
      inItPage: session.getText('inItPage'),
      startsWith: edition().startsWith,
      login: edition().login,
      address: location.hash.slice(1),
      onSharedLinkSite: this.tripLinks.isOnOwnSite,
      isDealer: this.wasDealerSession(),
      onLocalDevelopmentHost: location.hostname === environment.host.localDev,
      home: this.home.route(),
    });
    if (start) void this.router.navigateByUrl(start.route, { replaceUrl: start.replaces, ...fallback });
  }

  /** Loads the user's start page from the server, unless a trip link or a choice on this device overrides it. */
  async refresh() {
    if (this.session.getText('ownStartPage')) return;
    const { userId, companyId } = this.session.user();
    if (!userId || this.tripLinks.key || this.wasDealerSession() || this.tripLinks.isOnOwnSite) return;
    const page = await firstValueFrom(
      this.server.loadPlainText(post('/user/branch/InitialPageuser', { userId, companyId })),
    );
    if (page) this.session.write('inItPage', page);
  }

  /** Whether the last session was a dealer's. It ends with a reload, but leaves `companySuffix` in the storage. */
  private wasDealerSession() {
    return !this.session.getData('loginData') && !!this.session.getText('companySuffix');
  }
}
