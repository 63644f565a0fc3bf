import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { AuthenticationService } from './authentication.service';
import { Dialogs, noResponseText } from '../dialogs';
import { parseJson } from '../json';
import { LiveFleet } from '../live/live-fleet';
import { AppSettings, DashboardRequest, LoginResponse } from './login-response';
import { PushRegistration } from './push-registration';
import { isOnDemoServer, useLiveServers } from '../server/demo-server';
import { hasFallenBack } from './guards';
import { post } from '../server/request';
import { Server } from '../server/server';
import { ServerCheck } from '../server/server-check';
import { Session } from './session';
import { Stored, StoredValues } from './stored';
import { monotonicNow } from '../monotonic-clock';
import { WebsocketService } from '../live/websocket.service';

interface Credentials {
  corpid: string;
  username: string;
  password: string;
}

/** How a session of the tracking side begins and ends. */
@Injectable({ providedIn: 'root' })
export class FleetSession {
  private readonly authentication = inject(AuthenticationService);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly push = inject(PushRegistration);
  private readonly server = inject(Server);
  private readonly serverCheck = inject(ServerCheck);
  private readonly session = inject(Session);
  private readonly websocket = inject(WebsocketService);

  /** When the settings of the company last came. */
  private settled = 0;

  /** Asks the server to accept a user. Some servers refuse one without a word. */
  async ask({ username, password, corpid }: Credentials, loginMode = 'web', appsetting = 'vts_web') {
    const { entryPoint } = environment.app;
    const request = { username, password, corpid, loginMode, entryPoint, appsetting };
    const reply = await firstValueFrom(this.server.reply(post('/login/company/login', request)));
    if (!reply.answered) return { failed: reply.value === undefined };
    const { value } = reply;
    return isAccepted(value) ? { accepted: value } : { failed: Array.isArray(value) && value.length > 1 };
  }

  /**
   * Writes the session of an accepted user, in place of any other. Nothing in here waits: the logged-in state is
   * published after the last write, and the start page finds every key in place.
   */
  begin(answer: LoginResponse, { corpid, username, password }: Credentials, typedNumber?: string) {
    const { session } = this;
    const [, settings] = answer;
    const request = dashboardRequest(corpid, username, JSON.parse(settings.applicationSettings));
    this.leave();
    const values = {
      ...settingsOf(answer),
      inItPage: settings.initialPage,
      companyLogo: environment.host.whiteLabelLogos[location.origin] ?? settings.logo,
      dashboardWebSocketData: request,
      corpId: corpid,
      userName: username,
      changedNumber: typedNumber,
      pdfDownloadLogo: typedNumber ?? corpid,
      entryPoint: session.text('entryPoint'),
      login: 'true',
    };
    // A reload brings the live servers back, which know nothing of a demo.
    session.begin(values, isOnDemoServer() ? 'tab' : 'storage');
    session.remember('login', 'true');
    session.storageVariable.password = password;
    this.settled = monotonicNow();
    this.websocket.setProductService(this.fleet);
    this.websocket.connectSocket(request, 'livetrack');
    if (edition().logo === 'edition') void this.showEditionLogo();
    void this.authentication.login();
  }

  private async showEditionLogo() {
    const { session } = this;
    const { sessionNumber } = session;
    const { default: fmslogo } = await import('../export/pictures/fms.png');
    if (session.sessionNumber !== sessionNumber) return;
    session.write('fmslogo', fmslogo);
    session.write('fmslogin', 'FMS');
  }

  /**
   * Fetches the settings of the company anew, unless they are new enough. The password is held in memory only, so
   * after a reload there is none to ask with, and the session goes on as it is. Without an answer the user hears why,
   * after a while.
   */
  async refresh(alertAfter: number) {
    const { session } = this;
    const { userId: username, companyId: corpid } = session.user();
    const { password } = session.storageVariable;
    if (!password || monotonicNow() - this.settled < 300_000) return;
    const { accepted, failed } = await this.ask({ username, corpid, password });
    if (failed) return this.serverCheck.explain(alertAfter);
    if (!accepted) return;
    const [, settings] = accepted;
    const { app } = environment;
    if (app.entryPoint === 'unknown') app.entryPoint = settings.entryPoint;
    this.settled = monotonicNow();
    for (const [key, value] of Object.entries(settingsOf(accepted))) session.write(key as keyof Stored, value);
  }

  /**
   * Tells whether this is the password of the logged-in user; a no has been shown by then. The password is held in
   * memory only, so after a reload the login decides.
   */
  async verifyPassword(typed: string) {
    const held = this.session.storageVariable.password;
    let refusal = 'Invalid password';
    if (typed && held) {
      if (typed === held) return true;
    } else if (typed) {
      const { userId: username, companyId: corpid } = this.session.user();
      const endLoading = await this.dialogs.presentLoader();
      const { accepted, failed } = await this.ask({ username, corpid, password: typed }).finally(endLoading);
      if (accepted) return true;
      if (failed) refusal = noResponseText;
    }
    await this.dialogs.presentToast(refusal, 'refusal');
    return false;
  }

  /** After a reload the session is still there, but nobody listens to the live socket. */
  resume() {
    const request = this.session.data('dashboardWebSocketData');
    if (this.session.text('login') !== 'true' || !request) return;
    this.websocket.setProductService(this.fleet);
    this.websocket.wake(request, 'livetrack');
  }

  /** What every opening of a dashboard does for the session. */
  openDashboard(alertAfter: number) {
    this.resume();
    this.registerPhone();
    void this.refresh(alertAfter);
  }

  /** For screens that show the fleet, as they open: sees to it that its vehicles arrive. */
  checkSocket() {
    this.registerPhone();
    const request = this.session.data('dashboardWebSocketData');
    if (!this.websocket.isAlive('livetrack')) this.websocket.retryNow('livetrack');
    else if (request && !this.fleet.loaded()) this.websocket.reSendRequest(request);
  }

  private registerPhone() {
    if (!this.session.text('pushStatus')) void this.push.pushNotificationConfig();
  }

  /**
   * For login pages, as they open. Whoever comes on purpose ends the session. A tab that merely falls back to one leaves
   * everything alone until somebody logs in there: in another tab, people are at work.
   */
  async enterLogin() {
    if (this.dialogs.isLoading) void this.dialogs.dismissLoader();
    const isOver = isOnDemoServer() || !hasFallenBack() ? this.end() : undefined;
    useLiveServers();
    await isOver;
  }

  /** Every way out of a session comes through here, so that nothing of the former company is left behind. */
  async end() {
    this.leave();
    this.session.clear();
    this.session.remember('login', 'false');
    await this.authentication.logout();
  }

  /** What a session holds outside the storage. */
  leave() {
    const { session } = this;
    this.fleet.clear();
    session.storageVariable.password = undefined;
    session.adminLocalStorage.dealerLoginData = undefined;
    session.adminLocalStorage.reportData = undefined;
    this.push.unregister();
    this.websocket.disConnectSocket('livetrack');
  }
}

/** What the company may change while its users are logged in. Much of it is JSON text and stays so. */
const settingsOf = ([vehicles, settings]: LoginResponse): StoredValues => ({
  mapAllowed: settings.mapAllowed,
  mainMenu: settings.mainmenu,
  loginData: [{}, settings],
  staticIOData: vehicles?.staticIODatas ?? {},
  appSettings: settings.applicationSettings,
  map: settings.mapview,
  commandsData: settings.CommandsData,
});

/** An answer without the settings would open a page that nothing can be done on. */
const isAccepted = (answer: unknown): answer is LoginResponse =>
  Array.isArray(answer) && !!parseJson<AppSettings>(answer[1]?.applicationSettings);

/** The request for all vehicles of a company. */
function dashboardRequest(corpid: string, username: string, settings: AppSettings): DashboardRequest {
  return {
    companyID: corpid,
    branchID: corpid,
    emailId: username,
    Check: false,
    entryPoint: environment.app.entryPoint,
    pollingDuration: settings.pollingDuration,
    mode: 'dashboardData',
    dashboardVin: '',
    defaultInterval: settings.liveTrackingDelay,
    delay: settings.liveTrackingDelay,
    make: '',
    model: '',
    ImeiNo: '',
  };
}
