import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { beforeEach, expect, it, vi } from 'vitest';
import { environment } from '@env/environment';
import { SessionEndedError } from '../server/server';
import { PushRegistration } from './push-registration';
import { Session } from './session';

/**
 * Fakes the native side of the phone app. This must run before Capacitor is imported, because Capacitor looks for the
 * native side during the import.
 */
const fakePhone = vi.hoisted(() => {
  const listeners: Record<string, (event: object) => void> = {};
  const state = { registrationFails: false, hasRegistered: false };
  const nativeMethods: Record<string, () => unknown> = {
    getStatus: () => ({ connected: true }),
    getId: () => ({ identifier: 'phone-1' }),
    register: () => {
      state.hasRegistered = true;
      if (state.registrationFails) listeners['registrationError']({ error: 'no service' });
      else listeners['registration']({ value: 'token-1' });
    },
  };
  const describeMethod = (name: string) => ({ name, rtype: 'promise' });
  const listenerMethods = [{ name: 'addListener', rtype: 'callback' }, describeMethod('removeListener')];
  Object.assign(globalThis, {
    androidBridge: {},
    Capacitor: {
      PluginHeaders: [
        { name: 'Network', methods: [describeMethod('getStatus'), ...listenerMethods] },
        { name: 'Device', methods: [describeMethod('getId')] },
        {
          name: 'PushNotifications',
          methods: [describeMethod('requestPermissions'), describeMethod('register'), ...listenerMethods],
        },
      ],
      nativePromise: async (_plugin: string, name: string) => nativeMethods[name]?.(),
      nativeCallback: async (
        _plugin: string,
        _name: string,
        { eventName }: { eventName: string },
        callback: () => void,
      ) => {
        listeners[eventName] = callback;
        return eventName;
      },
    },
  });
  Object.defineProperty(navigator, 'userAgent', { value: 'Android' });
  return state;
});

let server: HttpTestingController;
let session: Session;
let push: PushRegistration;

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [provideIonicAngular(), provideHttpClient(), provideHttpClientTesting()],
  });
  server = TestBed.inject(HttpTestingController);
  session = TestBed.inject(Session);
  push = TestBed.inject(PushRegistration);
  session.clear();
  session.write('corpId', 'acme');
  session.write('userName', 'u1');
  Object.assign(fakePhone, { registrationFails: false, hasRegistered: false });
});

const waitForRequest = () => vi.waitFor(() => server.expectOne(({ url }) => url.endsWith('/alert/pushnotification')));

it('a phone is only registered for push messages after the server has responded', async () => {
  let registration = push.pushNotificationConfig();
  const failingRequest = await waitForRequest();
  expect(JSON.parse(failingRequest.request.body as string)).toMatchObject({
    imeiNo: 'phone-1',
    deviceToken: 'token-1',
    os: 'Android',
  });
  failingRequest.error(new ProgressEvent('error'));
  await registration;
  expect(session.getText('pushStatus')).toBeUndefined();

  registration = push.pushNotificationConfig();
  (await waitForRequest()).flush('registered');
  await registration;
  expect(session.getText('pushStatus')).toBe('persisted');
});

it('a push registration writes nothing to a session that has started in the meantime', async () => {
  const registration = push.pushNotificationConfig();
  const lateRequest = await waitForRequest();
  session.begin({ corpId: 'globex', userName: 'u1' });
  lateRequest.flush('registered');
  await expect(registration).rejects.toThrow(SessionEndedError);
  expect({ ...localStorage }).toEqual({ corpId: 'globex', userName: 'u1' });
});

it('no push token is requested if the deployment has no push messages', async () => {
  environment.pushTag.android = '';
  await push.pushNotificationConfig();
  environment.pushTag.android = 'Android';
  expect(fakePhone.hasRegistered).toBe(false);
});

it('no push registration is sent if the phone gets no token', async () => {
  fakePhone.registrationFails = true;
  await push.pushNotificationConfig();
  server.verify();
  expect(session.getText('deviceToken')).toBeUndefined();
});
