import { computed, inject, Injectable, linkedSignal } from '@angular/core';
import { environment } from '@env/environment';
import { Answers } from '@app/blocks/answers';
import { AjaxService } from '@app/services/server/ajax.service';
import { CommonService } from '@app/services/common.service';
import { FleetSession } from '@app/services/session/fleet-session';
import { latest } from '@app/services/latest';
import { Preferences } from '@app/services/server/preferences';
import { PushRegistration } from '@app/services/session/push-registration';
import { Session } from '@app/services/session/session';
import { MapKind, SettingsWay, StartPage } from './settings-way';

/** Settings that the server keeps for the user, whatever device is used. */
@Injectable()
export class AccountSettings extends SettingsWay {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly common = inject(CommonService);
  private readonly fleetSession = inject(FleetSession);
  private readonly preferences = inject(Preferences);
  private readonly push = inject(PushRegistration);
  private readonly session = inject(Session);

  readonly notes = {
    startPage: 'Opens first after every login, on all your devices.',
    map: 'For your account. You log in again after a change.',
    notification: 'Messages to this phone.',
  };
  readonly disableQuestion = 'Are you sure you want to disable the app notification';

  private readonly googleMapEnable = latest(() => this.preferences.readText('GoogleMapEnable'), '');
  readonly offersMap = computed(() => this.googleMapEnable.failed() || Number(this.googleMapEnable.value()) !== 0);

  private readonly pushNotificationStatus = latest(() => this.preferences.readText('pushNotificationStatus'), '');
  readonly notification = linkedSignal(() => this.pushNotificationStatus.value() === 'Enable');

  /** A tap on the present start page hands the start to the other one. */
  async useStartPage(tapped: StartPage, current: StartPage | undefined) {
    const initialPage = tapped !== current ? tapped : tapped === 'dashboard' ? 'gridView' : 'dashboard';
    const request = this.ajax.ajaxPostWithString(`${this.web}/user/update/initialpage`, {
      emailAddress: this.session.text('userName'),
      companyId: this.session.text('corpId'),
      initialPage,
    });
    if (await this.answers.tell(request, { accepted: { success: '' }, by: 'toast' })) {
      this.session.write('inItPage', initialPage);
    }
  }

  mapRefusal(allowed: string[] | undefined) {
    return Array.isArray(allowed) ? undefined : 'Sorry you are not able to use this function.';
  }

  /** The new map comes with the answer to the next login. */
  async useMap(kind: MapKind) {
    const company = encodeURIComponent(this.session.text('corpId') ?? '');
    const user = encodeURIComponent(this.session.text('userName') ?? '');
    const query = `company_id=${company}&user_id=${user}&maptype=${kind}`;
    const request = this.ajax.ajaxGetWithString(`${this.web}/login/change/mapview?${query}`);
    if ((await this.answers.behindLoader(request)) === null) await this.common.presentToast('contact support team');
    else await this.fleetSession.end();
  }

  async notify(on: boolean) {
    if (await this.push.notify(on)) this.notification.set(on);
    else await this.common.presentToast('The server did not answer. Please try again.');
  }

  updateWatchmode(vin: string, value: number | '1' | '0') {
    return this.ajax.ajaxGetWithString(
      `${this.web}/device/updatewatchmode?vin=${encodeURIComponent(vin)}&value=${value}`,
    );
  }

  private get web() {
    return environment.serverUrl.web;
  }
}
