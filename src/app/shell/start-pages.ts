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

/** Opens the page that a start, a login or a log-out leads to. */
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
      sessionLogin: session.remembered('login'),
      localLogin: session.text('login'),
      inItPage: session.text('inItPage'),
      startsWith: edition().startsWith,
      login: edition().login,
      address: location.hash.slice(1),
      onSharedLinkSite: this.tripLinks.isOnOwnSite,
      isDealer: this.isDealers(),
      onLocalDevelopmentHost: location.hostname === environment.host.localDev,
      home: this.home.route(),
    });
    if (start) void this.router.navigateByUrl(start.route, { replaceUrl: start.replaces, ...fallback });
  }

  /** The server keeps the user's choice, which a trip link and a choice on this device override. */
  async refresh() {
    if (this.session.text('ownStartPage')) return;
    const { userId, companyId } = this.session.user();
    if (!userId || this.tripLinks.key || this.isDealers() || this.tripLinks.isOnOwnSite) return;
    const page = await firstValueFrom(
      this.server.plainText(post('/user/branch/InitialPageuser', { userId, companyId })),
    );
    if (page) this.session.write('inItPage', page);
  }

  /** A dealer's session ends with a reload, but the storage still tells whose it was. */
  private isDealers() {
    return !this.session.data('loginData') && !!this.session.text('companySuffix');
  }
}
