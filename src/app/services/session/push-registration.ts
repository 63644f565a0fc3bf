import { Capacitor } from '@capacitor/core';
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { environment } from '@env/environment';
import { post } from '../server/request';
import { Server } from '../server/server';
import { Dialogs } from '../dialogs';
import { getDeviceId, isApple, isPhone } from '../phone/device';
import { isConnected, onNetworkLoss } from '../phone/network';
import { requestPushToken } from '../phone/push';
import { Session } from './session';

/** Registers the phone that receives the user's notifications. */
@Injectable({ providedIn: 'root' })
export class PushRegistration {
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  private isWatchingNetwork = false;

  /**
   * Registers this phone for the logged-in user's notifications. Does nothing in a browser, because only the phone app
   * receives them.
   */
  async pushNotificationConfig() {
    const { session } = this;
    const { sessionNumber } = session;
    const { android, ios } = environment.pushTag;
    // Without a tag, the native project has no push service, and requesting a token would crash the app.
    const hasPushService = !!(isApple() ? ios : android);
    if (!Capacitor.isNativePlatform() || !hasPushService || !(await isConnected())) return;
    this.watchNetwork();
    const phone = await identifyPhone().catch(() => undefined);
    const hasSessionEnded = session.sessionNumber !== sessionNumber;
    if (hasSessionEnded) return;
    if (!phone) return this.dialogs.presentToast("Something went wrong!!Push notification won't recieve", 'error');
    session.write('imeiNo', phone.id);
    session.write('deviceToken', phone.token);
    if (isApple()) session.write('device', environment.pushTag.ios);
    await this.switchNotifications(true);
  }

  /** Turns notifications on or off for the registered phone. Returns `false` if there was no usable response. */
  async switchNotifications(isOn: boolean) {
    const { session } = this;
    const status = isOn ? 'true' : 'false';
    const response = await this.sendPushStatus(status);
    if (response === null) return false;
    session.write('notificationStatus', status);
    session.write('pushStatus', 'persisted');
    return true;
  }

  /** Turns off notifications at the end of a session, without waiting for the response. */
  unregister() {
    if (this.session.getText('pushStatus') === 'persisted')
      void this.sendPushStatus('false', environment.pushTag.android);
  }

  /**
   * Tells the server whether notifications are on. `desktopOs` is sent as the operating system if this isn't a phone.
   */
  private sendPushStatus(pushStatus: 'true' | 'false', desktopOs?: string) {
    const { session } = this;
    const { app, pushTag } = environment;
    const { companyId, userId } = session.user();
    const phoneOs = isApple() ? pushTag.ios : pushTag.android;
    return firstValueFrom(
      this.server.loadText(
        post('/alert/pushnotification', {
          imeiNo: session.getText('imeiNo'),
          appName: app.appName,
          deviceToken: session.getText('deviceToken'),
          companyID: companyId,
          userId,
          os: isPhone() ? phoneOs : desktopOs,
          pushStatus,
        }),
      ),
    );
  }

  private watchNetwork() {
    if (this.isWatchingNetwork) return;
    this.isWatchingNetwork = true;
    void onNetworkLoss(() => void this.dialogs.presentToast('Poor Network Connection', 'error'));
  }
}

/** Returns the phone's ID and its push token. Rejects if the phone doesn't get a token. */
async function identifyPhone() {
  const token = await requestPushToken();
  const id = await getDeviceId();
  return { token, id };
}
