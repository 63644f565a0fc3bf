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

/** Starts, refreshes and ends the sessions of fleet users and parents. */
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

  /** When the company's settings were last loaded, by `monotonicNow`. */
  private settingsLoadedAt = 0;

  /**
   * Sends the credentials to the server. Returns the response as `accepted` if they are right. Otherwise, `failed` is
   * `true` if there was no usable response, and `false` after a refusal, which some servers send as an empty response.
   */
  async sendCredentials({ username, password, corpid }: Credentials, loginMode = 'web', appsetting = 'vts_web') {
    const { entryPoint } = environment.app;
    const request = { username, password, corpid, loginMode, entryPoint, appsetting };
    const reply = await firstValueFrom(this.server.send(post('/login/company/login', request)));
    if (!reply.isUsable) return { failed: reply.value === undefined };
    const { value } = reply;
    return isAccepted(value) ? { accepted: value } : { failed: Array.isArray(value) && value.length > 1 };
  }

  /**
   * Starts the session of a user whom the server has accepted, and ends any other. Must stay synchronous: the start
   * page opens when `authentication.login` publishes the new state, and needs all keys by then.
   */
  begin(response: LoginResponse, { corpid, username, password }: Credentials, typedNumber?: string) {
    const { session } = this;
    const [, settings] = response;
    const request = buildDashboardRequest(corpid, username, JSON.parse(settings.applicationSettings));
    this.leave();
    const values = {
      ...settingsOf(response),
      inItPage: settings.initialPage,
      companyLogo: environment.host.whiteLabelLogos[location.origin] ?? settings.logo,
      dashboardWebSocketData: request,
      corpId: corpid,
      userName: username,
      changedNumber: typedNumber,
      pdfDownloadLogo: typedNumber ?? corpid,
      entryPoint: session.getText('entryPoint'),
      login: 'true',
    };
    // Don't store a demo session: after a reload, the app uses the live servers again, which don't know the demo user.
    session.begin(values, isOnDemoServer() ? 'tab' : 'storage');
    session.remember('login', 'true');
    session.storageVariable.password = password;
    this.settingsLoadedAt = monotonicNow();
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
   * Reloads the company's settings if they are older than five minutes. Does nothing after a reload of the page,
   * because the request needs the password, which is only in memory. If the server does not respond, an alert explains
   * why after `alertAfter` milliseconds.
   */
  async refresh(alertAfter: number) {
    const { session } = this;
    const { userId: username, companyId: corpid } = session.user();
    const { password } = session.storageVariable;
    if (!password || monotonicNow() - this.settingsLoadedAt < 300_000) return;
    const { accepted, failed } = await this.sendCredentials({ username, corpid, password });
    if (failed) return this.serverCheck.explain(alertAfter);
    if (!accepted) return;
    const [, settings] = accepted;
    const { app } = environment;
    if (app.entryPoint === 'unknown') app.entryPoint = settings.entryPoint;
    this.settingsLoadedAt = monotonicNow();
    for (const [key, value] of Object.entries(settingsOf(accepted))) session.write(key as keyof Stored, value);
  }

  /**
   * Returns whether this is the password of the logged-in user. If it isn't, a toast says so. After a reload of the
   * page, the server checks the password, because it is only kept in memory.
   */
  async verifyPassword(typed: string) {
    const knownPassword = this.session.storageVariable.password;
    let errorMessage = 'Invalid password';
    if (typed && knownPassword) {
      if (typed === knownPassword) return true;
    } else if (typed) {
      const { userId: username, companyId: corpid } = this.session.user();
      const endLoading = await this.dialogs.presentLoader();
      const { accepted, failed } = await this.sendCredentials({ username, corpid, password: typed }).finally(
        endLoading,
      );
      if (accepted) return true;
      if (failed) errorMessage = noResponseText;
    }
    await this.dialogs.presentToast(errorMessage, 'refusal');
    return false;
  }

  /** Connects the live socket again after a reload of the page. */
  resume() {
    const request = this.session.getData('dashboardWebSocketData');
    if (this.session.getText('login') !== 'true' || !request) return;
    this.websocket.setProductService(this.fleet);
    this.websocket.wake(request, 'livetrack');
  }

  /** Called whenever a dashboard opens: connects the socket, registers the phone and refreshes the settings. */
  openDashboard(alertAfter: number) {
    this.resume();
    this.registerPhone();
    void this.refresh(alertAfter);
  }

  /**
   * Called when a screen opens that shows the fleet. Reconnects a lost socket, or requests vehicles that have not
   * loaded.
   */
  checkSocket() {
    this.registerPhone();
    const request = this.session.getData('dashboardWebSocketData');
    if (!this.websocket.isAlive('livetrack')) this.websocket.retryNow('livetrack');
    else if (request && !this.fleet.loaded()) this.websocket.reSendRequest(request);
  }

  private registerPhone() {
    if (!this.session.getText('pushStatus')) void this.push.pushNotificationConfig();
  }

  /**
   * Called when a login page opens. Ends the session if the user opened the page on purpose. If a guard redirected to
   * it, the stored session stays, because it may be in use in another tab.
   */
  async enterLogin() {
    if (this.dialogs.isLoading) void this.dialogs.dismissLoader();
    const mustEnd = isOnDemoServer() || !hasFallenBack();
    // The log-out request is sent before the switch, so it still goes to the demo server.
    const ended = mustEnd ? this.end() : undefined;
    useLiveServers();
    await ended;
  }

  /**
   * Logs out and removes all data of the session. Every log-out must call this, so that no data of the company remains.
   */
  async end() {
    this.leave();
    this.session.clear();
    this.session.remember('login', 'false');
    await this.authentication.logout();
  }

  /** Clears everything that a session keeps outside the storage: the live fleet, the socket, and values in memory. */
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

/** Returns the settings that may change during a session. Most of them are JSON text and are stored unchanged. */
const settingsOf = ([vehicles, settings]: LoginResponse): StoredValues => ({
  mapAllowed: settings.mapAllowed,
  mainMenu: settings.mainmenu,
  loginData: [{}, settings],
  staticIOData: vehicles?.staticIODatas ?? {},
  appSettings: settings.applicationSettings,
  map: settings.mapview,
  commandsData: settings.CommandsData,
});

/** Whether the login succeeded. Requires the settings too, because no page works without them. */
const isAccepted = (response: unknown): response is LoginResponse =>
  Array.isArray(response) && !!parseJson<AppSettings>(response[1]?.applicationSettings);

/** Builds the request for all vehicles of a company. */
function buildDashboardRequest(corpid: string, username: string, settings: AppSettings): DashboardRequest {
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
