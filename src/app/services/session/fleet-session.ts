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
import { wasRedirectedByGuard } from './guards';
import { post } from '../server/request';
import { logUnexpectedResponse, Server } from '../server/server';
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

type CredentialsResult =
  { outcome: 'accepted'; loginResponse: LoginResponse } | { outcome: 'refused' } | { outcome: 'noUsableResponse' };

/** In milliseconds. */
const maxSettingsAge = 300_000;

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

  /** When the company's settings were last loaded, as a `monotonicNow()` time. */
  private settingsLoadedAt = 0;

  async sendCredentials(
    { username, password, corpid }: Credentials,
    loginMode = 'web',
    appsetting = 'vts_web',
  ): Promise<CredentialsResult> {
    const { entryPoint } = environment.app;
    const body = { username, password, corpid, loginMode, entryPoint, appsetting };
    const request = post('/login/company/login', body);
    const { value: response } = await firstValueFrom(this.server.send(request));
    if (isLoginResponse(response)) return { outcome: 'accepted', loginResponse: response };
    // After a refusal, servers send `null` or a shorter list. A complete list means that the server has accepted the
    // credentials, but that the settings in it can't be read.
    const hasInvalidSettings = Array.isArray(response) && response.length > 1;
    if (hasInvalidSettings) {
      const isOtherRecord = (record: unknown) => record !== response[1];
      logUnexpectedResponse(
        request,
        response,
        'JSON text in "applicationSettings" of the second record',
        isOtherRecord,
      );
    }
    const wasRefused = response !== undefined && !hasInvalidSettings;
    // Anything else also counts as a refusal. Log it, because users only read that their password is incorrect.
    const isKnownRefusal = response === null || Array.isArray(response);
    if (wasRefused && !isKnownRefusal) logUnexpectedResponse(request, response, 'a list of two records');
    return { outcome: wasRefused ? 'refused' : 'noUsableResponse' };
  }

  /**
   * Starts the session of a user whom the server has accepted, and ends any other. Must stay synchronous: the start
   * page opens when `authentication.login` publishes the new state, and needs all keys by then. `changedNumber` is the
   * phone number of the account, if it isn't the one that the account was created with.
   */
  begin(loginResponse: LoginResponse, { corpid, username, password }: Credentials, changedNumber?: string) {
    const { session } = this;
    const [, settings] = loginResponse;
    const dashboardRequest = buildDashboardRequest(corpid, username, JSON.parse(settings.applicationSettings));
    this.tearDown();
    const values = {
      ...getStoredSettings(loginResponse),
      inItPage: settings.initialPage,
      companyLogo: environment.host.whiteLabelLogos[location.origin] ?? settings.logo,
      dashboardWebSocketData: dashboardRequest,
      corpId: corpid,
      userName: username,
      changedNumber,
      // PDF files show the logo that is stored for this id.
      pdfDownloadLogo: changedNumber ?? corpid,
      entryPoint: session.getText('entryPoint'),
      login: 'true',
    };
    // Don't store a demo session: after a reload, the app uses the live servers again, which don't know the demo user.
    session.begin(values, isOnDemoServer() ? 'tab' : 'storage');
    // Marks this tab as logged in. The choice of the start page depends on this mark and on `login` in the session.
    session.remember('login', 'true');
    session.storageVariable.password = password;
    this.settingsLoadedAt = monotonicNow();
    this.websocket.setProductService(this.fleet);
    this.websocket.connectSocket(dashboardRequest, 'livetrack');
    if (edition().logo === 'edition') void this.showEditionLogo();
    void this.authentication.login();
  }

  private async showEditionLogo() {
    const { session } = this;
    const { sessionNumber } = session;
    const { default: fmslogo } = await import('../export/pictures/fms.png');
    const hasSessionEnded = session.sessionNumber !== sessionNumber;
    if (hasSessionEnded) return;
    session.write('fmslogo', fmslogo);
    session.write('fmslogin', 'FMS');
  }

  /**
   * Reloads the company's settings if they are older than five minutes. Does nothing after a reload of the page,
   * because the request needs the password, which is only in memory. If the server does not respond, an alert explains
   * why after `alertDelay` milliseconds.
   */
  async refreshSettings(alertDelay: number) {
    const { session } = this;
    const { userId: username, companyId: corpid } = session.user();
    const { password } = session.storageVariable;
    const isUpToDate = monotonicNow() - this.settingsLoadedAt < maxSettingsAge;
    if (!password || isUpToDate) return;
    const result = await this.sendCredentials({ username, corpid, password });
    if (result.outcome === 'noUsableResponse') return this.serverCheck.explainMissingResponse(alertDelay);
    if (result.outcome === 'refused') return;
    const { loginResponse } = result;
    const [, settings] = loginResponse;
    const { app } = environment;
    if (app.entryPoint === 'unknown') app.entryPoint = settings.entryPoint;
    this.settingsLoadedAt = monotonicNow();
    const storedSettings = Object.entries(getStoredSettings(loginResponse));
    for (const [key, value] of storedSettings) session.write(key as keyof Stored, value);
  }

  /**
   * Returns whether this is the password of the logged-in user. If it isn't, a toast says so. After a reload of the
   * page, the server checks the password, because it is only kept in memory.
   */
  async verifyPassword(typedPassword: string) {
    const errorMessage = await this.findPasswordError(typedPassword);
    if (errorMessage) await this.dialogs.presentToast(errorMessage, 'error');
    return !errorMessage;
  }

  private async findPasswordError(typedPassword: string) {
    const invalidPasswordText = 'Invalid password';
    if (!typedPassword) return invalidPasswordText;
    const { password: knownPassword } = this.session.storageVariable;
    if (knownPassword) return typedPassword === knownPassword ? undefined : invalidPasswordText;

    const { userId: username, companyId: corpid } = this.session.user();
    const closeLoader = await this.dialogs.presentLoader();
    const credentials = { username, corpid, password: typedPassword };
    const { outcome } = await this.sendCredentials(credentials).finally(closeLoader);
    if (outcome === 'accepted') return undefined;
    return outcome === 'refused' ? invalidPasswordText : noResponseText;
  }

  /** Connects the live socket again after a reload of the page. */
  reconnectSocket() {
    const dashboardRequest = this.session.getData('dashboardWebSocketData');
    if (this.session.getText('login') !== 'true' || !dashboardRequest) return;
    this.websocket.setProductService(this.fleet);
    this.websocket.connectIfClosed(dashboardRequest, 'livetrack');
  }

  /** Called whenever a dashboard opens: connects the socket, registers the phone and refreshes the settings. */
  prepareDashboard(alertDelay: number) {
    this.reconnectSocket();
    this.registerPhone();
    void this.refreshSettings(alertDelay);
  }

  /**
   * Called when a screen opens that shows the fleet. Reconnects a lost socket, or requests vehicles that have not
   * loaded.
   */
  checkSocket() {
    this.registerPhone();
    const dashboardRequest = this.session.getData('dashboardWebSocketData');
    if (!this.websocket.isAlive('livetrack')) this.websocket.retryNow('livetrack');
    else if (dashboardRequest && !this.fleet.loaded()) this.websocket.reSendRequest(dashboardRequest);
  }

  /** Registers the phone for notifications, unless it is registered already. */
  private registerPhone() {
    const isRegistered = !!this.session.getText('pushStatus');
    if (!isRegistered) void this.push.pushNotificationConfig();
  }

  /**
   * Called when a login page opens. Ends the session if the user opened the page on purpose. If a guard redirected here,
   * or if the stored data may belong to a dealer in another tab, the stored session stays.
   */
  async prepareLogin() {
    const { session } = this;
    if (this.dialogs.isLoading) void this.dialogs.dismissLoader();
    const hasChosenLogin = !wasRedirectedByGuard();
    if (hasChosenLogin) session.remember('login', 'false');
    // Only dealers store a suffix. Their login is kept in memory, so other tabs can't tell whether it's still in use.
    const mayBelongToOtherTab = !session.visitor() && session.getText('companySuffix') !== undefined;
    const mustEndSession = isOnDemoServer() || (hasChosenLogin && !mayBelongToOtherTab);
    // The log-out request is sent before the switch, so it still goes to the demo server.
    const pendingEnd = mustEndSession ? this.end() : undefined;
    useLiveServers();
    await pendingEnd;
  }

  /**
   * Logs out and removes all data of the session. Every log-out must call this, so that no data of the company remains.
   */
  async end() {
    this.tearDown();
    this.session.clear();
    this.session.remember('login', 'false');
    await this.authentication.logout();
  }

  /** Clears everything that a session keeps outside the storage: the live fleet, the socket, and values in memory. */
  tearDown() {
    const { session } = this;
    this.fleet.clear();
    session.storageVariable.password = undefined;
    session.adminLocalStorage.dealerLoginData = undefined;
    session.adminLocalStorage.reportData = undefined;
    this.push.unregister();
    this.websocket.disConnectSocket('livetrack');
  }
}

/** Returns the settings that may change during a session, as they are stored. Most of them are JSON text already. */
const getStoredSettings = ([vehicles, settings]: LoginResponse): StoredValues => ({
  mapAllowed: settings.mapAllowed,
  mainMenu: settings.mainmenu,
  loginData: [{}, settings],
  staticIOData: vehicles?.staticIODatas ?? {},
  appSettings: settings.applicationSettings,
  map: settings.mapview,
  commandsData: settings.CommandsData,
});

/** Whether the login succeeded. Requires the settings too, because no page works without them. */
const isLoginResponse = (response: unknown): response is LoginResponse =>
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
