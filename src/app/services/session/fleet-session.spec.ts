import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { environment } from '@env/environment';
import { AuthenticationService } from './authentication.service';
import { Dialogs } from '../dialogs';
import { FleetSession } from './fleet-session';
import { Session } from './session';

let server: HttpTestingController;
let session: Session;
let fleetSession: FleetSession;
const alert = vi.fn();

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [
      provideIonicAngular(),
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: AuthenticationService, useValue: {} },
    ],
  });
  server = TestBed.inject(HttpTestingController);
  session = TestBed.inject(Session);
  fleetSession = TestBed.inject(FleetSession);
  vi.spyOn(TestBed.inject(Dialogs), 'presentAlert').mockImplementation(alert.mockReset());
  vi.useFakeTimers();
  session.clear();
  session.write('corpId', 'acme');
  session.write('userName', 'u1');
  session.write('map', 'OpenLayer');
  session.storageVariable.password = 'secret';
});
afterEach(() => vi.useRealTimers());

const expectLoginRequest = () => server.expectOne(({ url }) => url.endsWith('/login/company/login'));
const expectTestRequest = async () => {
  await vi.advanceTimersByTimeAsync(0);
  return server.expectOne(({ url }) => url.endsWith('/login/test'));
};

it('company settings are refreshed, but not after a refusal or without a password', async () => {
  const settings = { applicationSettings: '{}', mapAllowed: '[]', mainmenu: '[]', CommandsData: '{}' };
  environment.app.entryPoint = 'unknown';
  let refreshing = fleetSession.refreshSettings(30_000);
  expectLoginRequest().flush([]);
  await refreshing;
  expect(session.getText('map')).toBe('OpenLayer');

  refreshing = fleetSession.refreshSettings(30_000);
  expectLoginRequest().flush([{ staticIODatas: null }, { ...settings, mapview: 'GoogleMap', entryPoint: 'VTS' }]);
  await refreshing;
  expect(session.getText('map')).toBe('GoogleMap');
  expect(environment.app.entryPoint).toBe('VTS');

  session.storageVariable.password = undefined;
  await fleetSession.refreshSettings(30_000);
  server.verify();
});

it.each([
  ['Tesqal', 'vts_mobile'],
  ['Fleet', 'vts_web'],
])('the app %s refreshes the same settings that it got at login, which are %s', (appName, appsetting) => {
  environment.app.appName = appName;
  void fleetSession.refreshSettings(30_000);
  expect(JSON.parse(expectLoginRequest().request.body)).toMatchObject({ appsetting });
});

it.each([
  ['["Hi Web....!"]', 0],
  ['["Hi Web....!" ]', 1],
])(
  'if the login gets no response and the test request gets %s, %i alerts open after the delay',
  async (text, alertCount) => {
    const refreshing = fleetSession.refreshSettings(30_000);
    expectLoginRequest().error(new ProgressEvent('error'));
    (await expectTestRequest()).flush(text);
    await refreshing;
    await vi.advanceTimersByTimeAsync(29_999);
    expect(alert).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(alert).toHaveBeenCalledTimes(alertCount);
  },
);
