import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { environment } from '@env/environment';
import { MapKind, SettingsWay, StartPage } from '@app/components/overall-settings/settings-way';
import { AjaxService } from '@app/services/server/ajax.service';
import { CommonService } from '@app/services/common.service';
import { Session } from '@app/services/session/session';

/** Start page and map of the session on this device, and the notifications of the whole company. */
@Injectable()
export class DeviceSettings extends SettingsWay {
  private readonly ajax = inject(AjaxService);
  private readonly common = inject(CommonService);
  private readonly session = inject(Session);

  readonly notes = {
    startPage: 'On this device, for the present session.',
    map: 'On this device, for the present session. The app restarts after a change.',
    notification: 'For everybody in your company.',
  };
  readonly disableQuestion = 'Are you sure you want to diable the app notification';
  readonly offersMap = signal(true);
  readonly notification = signal(false);

  useStartPage(tapped: StartPage) {
    this.session.write('inItPage', tapped);
  }

  mapRefusal(allowed: string[] | undefined) {
    const isAllowed = Array.isArray(allowed) && allowed[0]?.toLowerCase() === 'googlemap';
    return isAllowed ? undefined : 'Sorry your not able to use this function.';
  }

  useMap(kind: MapKind) {
    this.session.write('map', kind);
    location.replace(location.pathname);
  }

  async notify(on: boolean) {
    const company = encodeURIComponent(this.session.text('corpId') ?? '');
    const path = `company/settings/${company}/pushNotificationStatus/${on ? 'Enable' : 'Disable'}`;
    const answer = await firstValueFrom(this.ajax.ajaxGetWithString(`${this.vts}/update/${path}`));
    if (answer === null) return this.common.presentToast('The server did not answer. Please try again.');
    this.notification.set(on);
    await this.common.presentToast(`Your notification ${on ? 'enabled' : 'disable'} ${answer}`);
  }

  updateWatchmode(vin: string, value: number | '1' | '0') {
    return this.ajax.ajaxPutMethod(`${this.vts}/company/assets/update/watchmode`, { vin, value });
  }

  private get vts() {
    return `${environment.serverUrl.web}/api/vts`;
  }
}
