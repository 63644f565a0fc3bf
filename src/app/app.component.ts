import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router, RouterOutlet } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonIcon } from '@ionic/angular/ion-icon';
import { filter, firstValueFrom, map } from 'rxjs';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { Answers } from './blocks/answers';
import { Questions } from './blocks/questions';
import { logOutNames, menu } from './menu';
import { AjaxService } from './services/server/ajax.service';
import { AuthenticationService } from './services/session/authentication.service';
import { FleetSession } from './services/session/fleet-session';
import { LiveRecord } from './services/live/live-record';
import { IoDefinition } from './services/session/login-response';
import { tellOfMissingParts } from './services/missing-parts';
import { openPaths } from './services/server/open-paths';
import { followOtherTabs } from './services/session/other-tabs';
import { onBackButton } from './services/phone/back-button';
import { isPhone } from './services/phone/device';
import { parseJson, Session } from './services/session/session';
import { SideMenu } from './services/side-menu';
import { startPage } from './start-page';

type TripLink =
  { message: string } | (LiveRecord & { userName: string; staticIODatas: Record<string, IoDefinition[]> });

@Component({
  selector: 'app-root',
  imports: [IonApp, IonIcon, RouterOutlet],
  templateUrl: './app.component.html',
  styleUrl: './app.component.css',
})
export class AppComponent {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly authentication = inject(AuthenticationService);
  private readonly fleetSession = inject(FleetSession);
  private readonly questions = inject(Questions);
  private readonly router = inject(Router);
  protected readonly session = inject(Session);
  protected readonly sideMenu = inject(SideMenu);

  protected readonly menu = menu;
  protected readonly isDealer = computed(() => (this.session.writes(), !this.session.data('loginData')));

  protected readonly menuObject = computed(() => {
    this.session.writes();
    const allowed = this.isDealer()
      ? this.session.data('mainMenu')
      : parseJson<string[]>(this.session.data('loginData')?.[1].mainmenu);
    const dropped = this.isDealer() && edition().dropsDealerMenus ? this.session.data('esimremovemenu') : undefined;
    return Object.keys(menu).filter(name => allowed?.includes(name) && !dropped?.includes(name));
  });

  private readonly address = toSignal(
    this.router.events.pipe(
      filter(event => event instanceof NavigationEnd),
      map(event => event.urlAfterRedirects),
    ),
    { initialValue: '' },
  );

  protected readonly selectedMenu = computed(() => {
    const address = this.address();
    const entries = this.menuObject()
      .map(name => ({ name, route: menu[name].route.replace(/\/All$/, '') }))
      .filter(({ route }) => route);
    // One entry's page may lie beneath another's.
    const current =
      entries.find(({ route }) => address === route) ?? entries.find(({ route }) => address.startsWith(`${route}/`));
    return current?.name;
  });

  /** The login pages stand alone. */
  protected readonly hasMenu = computed(() => this.menuObject().length > 0 && !this.address().endsWith('/login'));

  /** The key of the trip link that the app was opened with. A reload has it in the address of the page only. */
  private readonly plateno =
    new URLSearchParams(location.search).get('link') ??
    (this.session.text('inItPage') === 'livetrack' && decodeURIComponent(location.hash).split('#/livetrack/')[1]);

  /** No page shows yet: without a good link it is the login page, which would end the visit. */
  protected readonly checksLink = signal(!!this.plateno);

  constructor() {
    const { accent, brand } = edition();
    const { style } = document.documentElement;
    style.setProperty('--accent', accent);
    if (brand) {
      style.setProperty('--brand', brand);
      style.setProperty('--on-brand', 'var(--ink)');
    }
    document.title = environment.app.appName;
    onBackButton(passOn => (this.sideMenu.open() ? this.sideMenu.open.set(false) : passOn()), 99);
    // Pages that want the button for themselves come before this.
    onBackButton(() => history.back(), 1);
    followOtherTabs();
    tellOfMissingParts();
    this.initializeApp();
  }

  private initializeApp() {
    if (this.plateno) void this.openTripLink(this.plateno).finally(() => this.checksLink.set(false));
    this.fleetSession.resume();
    this.authentication.authenticationState.subscribe(state => {
      this.openStartPage(state);
      void this.refreshStartPage();
      void this.appUpdate();
    });
  }

  private openStartPage(state: boolean) {
    const { session } = this;
    const start = startPage({
      state,
      sessionLogin: session.remembered('login'),
      localLogin: session.text('login'),
      inItPage: session.text('inItPage'),
      startsWith: edition().startsWith,
      address: location.hash.slice(1),
      onSharedLinkSite: location.origin === environment.host.sharedLink,
      isDealer: this.isDealer() && !!session.text('companySuffix'),
      onLocalDevelopmentHost: location.hostname === environment.host.localDev,
      menuRoutes: Object.fromEntries(this.menuObject().map(name => [name, menu[name].route])),
    });
    if (start) void this.router.navigateByUrl(start.route, { replaceUrl: start.replaces });
  }

  /** The server keeps the user's choice of a start page, which a trip link overrides. No answer changes nothing. */
  private async refreshStartPage() {
    const userId = this.session.text('userName');
    if (!userId || this.plateno || this.isDealer() || location.origin === environment.host.sharedLink) return;
    const page = await firstValueFrom(
      this.ajax.ajaxPostWithString(`${environment.serverUrl.web}/user/branch/InitialPageuser`, {
        userId,
        companyId: this.session.text('corpId'),
      }),
    );
    if (page && this.session.text('userName') === userId) this.session.write('inItPage', page);
  }

  private async openTripLink(key: string) {
    const url = `${environment.serverUrl.web}${openPaths.tripLink}?key=${encodeURIComponent(key)}`;
    const answer = await this.answers.behindLoader(this.ajax.ajaxGet<TripLink>(url));
    if (!answer) return;
    const { session } = this;
    if ('message' in answer) {
      session.write('inItPage', answer.message);
      return this.router.navigateByUrl('/live-track');
    }
    session.write('trip', { ...answer });
    session.write('selectedVin', answer);
    // Whoever is logged in follows the link as the user of the own company.
    if (session.text('login') !== 'true') {
      session.write('inItPage', 'livetrack');
      session.write('userName', answer.userName);
      session.write('corpId', answer.userName);
      session.write('staticIOData', answer.staticIODatas);
    }
    return this.router.navigateByUrl(`/livetrack/${encodeURIComponent(key)}`);
  }

  /** Takes the click on any entry. */
  protected logOutFunction(name: string) {
    this.session.remove('modalFilterData');
    this.session.write('pageSelector', name);
    this.sideMenu.open.set(false);
    if (logOutNames.includes(name)) return void this.askToLogOut();
    if (name === 'Map view') this.session.write('statusChanger', 'All');
    void this.router.navigateByUrl(menu[name].route);
  }

  private async askToLogOut() {
    const message = `Are you sure you want to logout from ${this.session.text('corpId')} login`;
    if (await this.questions.ask({ header: 'Log out', message })) await this.fleetSession.end();
  }

  private async appUpdate() {
    const published = this.session.data('appSettings')?.appComVersion?.[environment.app.appName];
    if (!isPhone() || !published || !isNewer(published, environment.app.appVersion)) return;
    const message = 'A new update is now available. Please update from the appstore or playstore.';
    if (await this.questions.ask({ header: 'Update Alert', message, ok: 'update' })) await this.update();
  }

  private async update() {
    await this.fleetSession.end();
    const { openAppStore } = await import('./services/phone/app-store');
    openAppStore(environment.app.package);
  }
}

/** Compares part by part: 1.10 is newer than 1.9. */
const isNewer = (published: number | string, own: number | string) =>
  String(published).localeCompare(String(own), undefined, { numeric: true }) > 0;
