import { inject, Injectable, linkedSignal, signal } from '@angular/core';
import { ServerActions, anyNonError } from '@app/blocks/server-actions';
import { MapKind, GeneralSettings, StartPage } from '@app/components/overall-settings/general-settings';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { Preferences } from '@app/services/server/preferences';
import { get, put, toPathSegments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';

/**
 * The settings in the "General" section. The start page and map apply to this device until the user logs out, but
 * notifications apply to the whole company.
 */
@Injectable()
export class DeviceSettings extends GeneralSettings {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly preferences = inject(Preferences);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  readonly notes = {
    startPage: 'On this device, until you log out.',
    map: 'On this device, until you log out. The app restarts after a change.',
    notification: 'For everybody in your company.',
  };
  readonly disableQuestion = 'Are you sure you want to diable the app notification';
  readonly offersMap = signal(true);

  private readonly pushStatus = serverResource(() => this.preferences.loadText('pushNotificationStatus'), '');
  override readonly notificationResources = [this.pushStatus];
  readonly notificationsEnabled = linkedSignal(() => this.pushStatus.value() === 'Enable');

  setStartPage(startPage: StartPage) {
    // Remember that the user chose a start page on this device, or the one stored on the server would overwrite it.
    this.session.write('ownStartPage', 'true');
    this.session.write('inItPage', startPage);
  }

  findMapError(allowedMaps: string[] | undefined) {
    const canChangeMap = Array.isArray(allowedMaps) && allowedMaps[0]?.toLowerCase() === 'googlemap';
    return canChangeMap ? undefined : 'Sorry your not able to use this function.';
  }

  setMap(map: MapKind) {
    const { session } = this;
    session.write('map', map);
    // A restart would end a session that only exists in this tab, such as in the demo. Forget the password instead, as
    // a restart would, because refreshing the company's settings would undo the change.
    if (session.isStored) restartApp();
    else session.storageVariable.password = undefined;
  }

  async setNotifications(on: boolean) {
    const { companyId } = this.session.user();
    const settingPath = toPathSegments(companyId, 'pushNotificationStatus', on ? 'Enable' : 'Disable');
    const request = get(`/api/vts/update/company/settings${settingPath}`);
    const { accepted, text: serverText } = await this.serverActions.send(request, {
      successResponse: anyNonError(),
      showMessageAs: 'toast',
      loader: false,
      isIdempotent: true,
    });
    if (!accepted) return;

    this.notificationsEnabled.set(on);
    const message = on ? 'Your notification enabled' : 'Your notification disable';
    // Append the server's text, e.g. "successfully", because it may contain further details.
    await this.dialogs.presentToast(`${message} ${serverText}`, 'success');
  }

  updateWatchmode(vin: string, value: number | '1' | '0') {
    return this.server.send(put('/api/vts/company/assets/update/watchmode', { vin, value }));
  }
}

/** Reloads the app without the URL hash, so that it opens on the start page. */
const restartApp = () => location.replace(location.pathname);
