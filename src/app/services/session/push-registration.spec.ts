import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { beforeEach, expect, it, vi } from 'vitest';
import { environment } from '@env/environment';
import { SessionEndedError } from '../server/server';
import { PushRegistration } from './push-registration';
import { Session } from './session';

/** Simulates the native part of the phone app. Must be defined before Capacitor is imported, which looks for it. */
const phone = vi.hoisted(() => {
  const listeners: Record<string, (event: object) => void> = {};
  const phone = { refuses: false, asked: false };
  const answers: Record<string, () => unknown> = {
    getStatus: () => ({ connected: true }),
    getId: () => ({ identifier: 'phone-1' }),
    register: () => {
      phone.asked = true;
      if (phone.refuses) listeners['registrationError']({ error: 'no service' });
      else listeners['registration']({ value: 'token-1' });
    },
  };
  const method = (name: string) => ({ name, rtype: 'promise' });
  const listening = [{ name: 'addListener', rtype: 'callback' }, method('removeListener')];
  Object.assign(globalThis, {
    androidBridge: {},
    Capacitor: {
      PluginHeaders: [
        { name: 'Network', methods: [method('getStatus'), ...listening] },
        { name: 'Device', methods: [method('getId')] },
        { name: 'PushNotifications', methods: [method('requestPermissions'), method('register'), ...listening] },
      ],
      nativePromise: async (_plugin: string, name: string) => answers[name]?.(),
      nativeCallback: async (
        _plugin: string,
        _name: string,
        { eventName }: { eventName: string },
        heard: () => void,
      ) => {
        listeners[eventName] = heard;
        return eventName;
      },
    },
  });
  Object.defineProperty(navigator, 'userAgent', { value: 'Android' });
  return phone;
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
  Object.assign(phone, { refuses: false, asked: false });
});

const request = () => vi.waitFor(() => server.expectOne(({ url }) => url.endsWith('/alert/pushnotification')));

it('a phone is only registered for push messages after the server has responded', async () => {
  let registering = push.pushNotificationConfig();
  const failing = await request();
  expect(JSON.parse(failing.request.body as string)).toMatchObject({
    imeiNo: 'phone-1',
    deviceToken: 'token-1',
    os: 'Android',
  });
  failing.error(new ProgressEvent('error'));
  await registering;
  expect(session.getText('pushStatus')).toBeUndefined();

  registering = push.pushNotificationConfig();
  (await request()).flush('registered');
  await registering;
  expect(session.getText('pushStatus')).toBe('persisted');
});

it('a push registration writes nothing to a session that has started in the meantime', async () => {
  const registering = push.pushNotificationConfig();
  const late = await request();
  session.begin({ corpId: 'globex', userName: 'u1' });
  late.flush('registered');
  await expect(registering).rejects.toThrow(SessionEndedError);
  expect({ ...localStorage }).toEqual({ corpId: 'globex', userName: 'u1' });
});

it('no push token is requested if the deployment has no push messages', async () => {
  environment.pushTag.android = '';
  await push.pushNotificationConfig();
  environment.pushTag.android = 'Android';
  expect(phone.asked).toBe(false);
});

it('no push registration is sent if the phone gets no token', async () => {
  phone.refuses = true;
  await push.pushNotificationConfig();
  server.verify();
  expect(session.getText('deviceToken')).toBeUndefined();
});
