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

/** Starts and refreshes the sessions of fleet users. Also ends sessions, including those of dealers and parents. */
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

  async sendCredentials({ username, password, corpid }: Credentials): Promise<CredentialsResult> {
    const { entryPoint } = environment.app;
    const isPhoneLogin = edition().login === 'phoneCode';
    const [loginMode, appsetting] = isPhoneLogin ? ['mobile', 'vts_mobile'] : ['web', 'vts_web'];
    const body = { username, password, corpid, loginMode, entryPoint, appsetting };
    const request = post('/login/company/login', body);
    const { value: response } = await firstValueFrom(this.server.send(request));
    if (isLoginResponse(response)) return { outcome: 'accepted', loginResponse: response };
    // If the server refuses a login, it sends `null` or a list with fewer than two records. A longer list means that
    // the credentials are correct, but that we can't read the settings in it.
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
    // We treat any other usable response as a refusal too, but log it, because the user may just see a message that
    // their login details are incorrect.
    const isKnownRefusal = response === null || Array.isArray(response);
    if (wasRefused && !isKnownRefusal) logUnexpectedResponse(request, response, 'a list of two records');
    return { outcome: wasRefused ? 'refused' : 'noUsableResponse' };
  }

  /**
   * Starts a session after the server has accepted the user's credentials, and replaces any previous session. This must
   * stay synchronous: the start page opens as soon as `authentication.login` publishes the new state, and needs the
   * complete session by then. `changedNumber` is the account's current phone number, if it differs from the account ID.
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
      // Key of the company's logo in `PdfLogoService`.
      pdfDownloadLogo: changedNumber ?? corpid,
      entryPoint: session.getText('entryPoint'),
      login: 'true',
    };
    // Don't store a demo session: after a reload, the app uses the live servers again, which don't know the demo user.
    session.begin(values, isOnDemoServer() ? 'tab' : 'storage');
    // Mark this tab as logged in. `findStartPage` checks both this mark and the session's own `login` value.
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
   * Reloads the company's settings if they're more than five minutes old. Does nothing after a page reload, because the
   * request needs the password, which we only keep in memory. If the server turns out to be down, an alert says so
   * after `alertDelay` milliseconds.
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
   * Checks the logged-in user's password, and shows a toast if the check fails. We only keep the password in memory, so
   * after a page reload we have to ask the server.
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

  /** Reconnects the live socket if it's closed, for example after a page reload. */
  reconnectSocket() {
    const dashboardRequest = this.session.getData('dashboardWebSocketData');
    if (this.session.getText('login') !== 'true' || !dashboardRequest) return;
    this.websocket.setProductService(this.fleet);
    this.websocket.connectIfClosed(dashboardRequest, 'livetrack');
  }

  prepareDashboard(alertDelay: number) {
    this.reconnectSocket();
    this.registerPhone();
    void this.refreshSettings(alertDelay);
  }

  /**
   * Called when the grid view opens. Immediately retries a lost connection, or requests the vehicles again if they
   * haven't loaded yet.
   */
  checkSocket() {
    this.registerPhone();
    const dashboardRequest = this.session.getData('dashboardWebSocketData');
    if (!this.websocket.isAlive('livetrack')) this.websocket.retryNow('livetrack');
    else if (dashboardRequest && !this.fleet.loaded()) this.websocket.reSendRequest(dashboardRequest);
  }

  private registerPhone() {
    const isRegistered = !!this.session.getText('pushStatus');
    if (!isRegistered) void this.push.pushNotificationConfig();
  }

  /**
   * Called when a login page opens. Logs the user out and switches from the demo server back to the live ones.
   *
   * Outside the demo, we don't log out after an automatic redirect, or if the stored session may belong to a dealer in
   * another tab.
   */
  async prepareLogin() {
    const { session } = this;
    if (this.dialogs.isLoading) void this.dialogs.dismissLoader();
    const hasChosenLogin = !wasRedirectedByGuard();
    // Even if the stored session stays, this tab is logged out. Otherwise, a reload would leave the login page.
    if (hasChosenLogin) session.remember('login', 'false');
    // Only dealers store a suffix. Their login is kept in memory, so other tabs can't tell whether it's still in use.
    const mayBelongToOtherTab = !session.visitor() && session.getText('companySuffix') !== undefined;
    const mustEndSession = isOnDemoServer() || (hasChosenLogin && !mayBelongToOtherTab);
    // Log out before switching servers, so that the demo server still gets the request that turns off notifications.
    const pendingEnd = mustEndSession ? this.end() : undefined;
    useLiveServers();
    await pendingEnd;
  }

  /**
   * Logs out and clears the session, except for what `Session.remember` has saved. Every log-out must go through this
   * method, because `Session.clear` alone would leave the vehicles and the password in memory.
   */
  async end() {
    this.tearDown();
    this.session.clear();
    this.session.remember('login', 'false');
    await this.authentication.logout();
  }

  /**
   * Closes the live socket, unregisters the phone from notifications, and clears values that are only in memory, such
   * as the password. Call this before clearing or replacing the stored session, because unregistering needs its data.
   */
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

/**
 * Returns the settings that may change during a session, in the format in which we store them. Most are already JSON
 * text.
 */
const getStoredSettings = ([vehicles, settings]: LoginResponse): StoredValues => ({
  mapAllowed: settings.mapAllowed,
  mainMenu: settings.mainmenu,
  loginData: [{}, settings],
  staticIOData: vehicles?.staticIODatas ?? {},
  appSettings: settings.applicationSettings,
  map: settings.mapview,
  commandsData: settings.CommandsData,
});

/** Whether a login succeeded. We also need valid settings, because `begin` can't start a session without them. */
const isLoginResponse = (response: unknown): response is LoginResponse =>
  Array.isArray(response) && !!parseJson<AppSettings>(response[1]?.applicationSettings);

/** Builds the message that requests the user's vehicles through the live socket. */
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
