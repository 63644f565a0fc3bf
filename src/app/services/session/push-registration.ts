import { Capacitor } from '@capacitor/core';
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { environment } from '@env/environment';
import { post } from '../server/request';
import { Server } from '../server/server';
import { Dialogs } from '../dialogs';
import { deviceId, isApple, isPhone } from '../phone/device';
import { isConnected, onNetworkLoss } from '../phone/network';
import { pushToken } from '../phone/push';
import { Session } from './session';

/** Tells the server which phone gets a user's notifications. */
@Injectable({ providedIn: 'root' })
export class PushRegistration {
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  private watchesNetwork = false;

  /** Registers this phone for the user who is logged in. Browsers have no notifications, on phones either. */
  async pushNotificationConfig() {
    const { session } = this;
    const { sessionNumber } = session;
    const { android, ios } = environment.pushTag;
    // Where the native project lacks its push service, asking for a token would end the app.
    if (!Capacitor.isNativePlatform() || !(isApple() ? ios : android) || !(await isConnected())) return;
    this.watchNetwork();
    const phone = await thisPhone().catch(() => undefined);
    if (session.sessionNumber !== sessionNumber) return;
    if (!phone) return this.dialogs.presentToast("Something went wrong!!Push notification won't recieve", 'refusal');
    session.write('imeiNo', phone.id);
    session.write('deviceToken', phone.token);
    if (isApple()) session.write('device', environment.pushTag.ios);
    await this.notify(true);
  }

  /** Switches the notifications to the registered phone on or off, and tells whether the server answered. */
  async notify(on: boolean) {
    const { session } = this;
    const status = on ? 'true' : 'false';
    const isAnswered = (await this.send(status)) !== null;
    if (isAnswered) {
      session.write('notificationStatus', status);
      session.write('pushStatus', 'persisted');
    }
    return isAnswered;
  }

  /** The end of a session sends this once and does not wait for the answer. */
  unregister() {
    if (this.session.text('pushStatus') === 'persisted') void this.send('false', environment.pushTag.android);
  }

  /** On a desktop there is no tag, except where a sender names one. */
  private send(pushStatus: 'true' | 'false', desktopTag?: string) {
    const { session } = this;
    const { app, pushTag } = environment;
    const { companyId, userId } = session.user();
    return firstValueFrom(
      this.server.text(
        post('/alert/pushnotification', {
          imeiNo: session.text('imeiNo'),
          appName: app.appName,
          deviceToken: session.text('deviceToken'),
          companyID: companyId,
          userId,
          os: isApple() ? pushTag.ios : isPhone() ? pushTag.android : desktopTag,
          pushStatus,
        }),
      ),
    );
  }

  private watchNetwork() {
    if (this.watchesNetwork) return;
    this.watchesNetwork = true;
    void onNetworkLoss(() => void this.dialogs.presentToast('Poor Network Connection', 'refusal'));
  }
}

/** A browser fails for want of a token; asked for its id, it would leave one in the session's storage. */
const thisPhone = async () => ({ token: await pushToken(), id: await deviceId() });
