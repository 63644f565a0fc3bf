import { computed, inject, Injectable } from '@angular/core';
import { anyNonError, noMessage, ServerActions } from '@app/blocks/server-actions';
import { Dialogs } from '@app/services/dialogs';
import { FleetSession } from '@app/services/session/fleet-session';
import { serverResource } from '@app/services/server-resource';
import { Preferences } from '@app/services/server/preferences';
import { PushRegistration } from '@app/services/session/push-registration';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { MapKind, GeneralSettings, StartPage } from './general-settings';

/**
 * General settings for the user's account. The start page and the map apply on all of the user's devices, but push
 * notifications only on this one.
 */
@Injectable()
export class AccountSettings extends GeneralSettings {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly fleetSession = inject(FleetSession);
  private readonly preferences = inject(Preferences);
  private readonly push = inject(PushRegistration);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  readonly notes = {
    startPage: 'Opens first after every login, on all your devices.',
    map: 'For your account. You will be logged out after a change.',
    notification: 'Messages to this phone.',
  };
  readonly disableQuestion = 'Are you sure you want to disable the app notification';

  private readonly commercialMapSetting = serverResource(() => this.preferences.loadText('GoogleMapEnable'), '');
  readonly offersMap = computed(
    () => this.commercialMapSetting.failed() || Number(this.commercialMapSetting.value()) !== 0,
  );

  readonly notificationsEnabled = computed(() => this.session.getText('notificationStatus') === 'true');

  async setStartPage(tappedPage: StartPage, currentPage: StartPage) {
    const isDeselected = tappedPage === currentPage;
    const newStartPage = isDeselected ? getReplacementPage(currentPage) : tappedPage;
    const { companyId, userId } = this.session.user();
    const request = post('/user/update/initialpage', {
      emailAddress: userId,
      companyId,
      initialPage: newStartPage,
    });
    const isSaved = await this.serverActions.submit(request, {
      successResponse: { success: noMessage },
      showMessageAs: 'toast',
      isIdempotent: true,
    });
    if (isSaved) this.session.write('inItPage', newStartPage);
  }

  findMapError(allowedMaps: string[] | undefined) {
    // The user can switch maps as long as there's a list, even an empty one.
    return Array.isArray(allowedMaps) ? undefined : 'Sorry you are not able to use this function.';
  }

  async setMap(kind: MapKind) {
    const { companyId: company_id, userId: user_id } = this.session.user();
    const request = get('/login/change/mapview', { company_id, user_id, maptype: kind });
    const isChanged = await this.serverActions.submit(request, {
      successResponse: anyNonError(),
      noResponseMessage: 'contact support team',
      showMessageAs: 'toast',
      isIdempotent: true,
    });
    // The login response decides which map we use, so log the user out to apply the change.
    if (isChanged) await this.fleetSession.end();
  }

  async setNotifications(on: boolean) {
    const isSaved = await this.push.switchNotifications(on);
    if (!isSaved) await this.dialogs.presentNoResponse();
  }

  updateWatchmode(vin: string, value: number | '1' | '0') {
    return this.server.send(get('/device/updatewatchmode', { vin, value }));
  }
}

/** There always has to be a start page, so if the user deselects the current one, we switch to this replacement. */
const getReplacementPage = (deselectedPage: StartPage): StartPage =>
  deselectedPage === 'dashboard' ? 'gridView' : 'dashboard';
