import { inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { environment } from '@env/environment';
import { ServerActions } from '@app/blocks/server-actions';
import { Dialogs } from '@app/services/dialogs';
import { htmlToText } from '@app/services/html-to-text';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import type { SharedVehicle } from '@app/services/session/login-response';
import { Session } from '@app/services/session/session';
import {
  giveAccessToSharedVehicle,
  KnownTrip,
  buildKnownTripRequest,
  openKnownTrip,
} from '@app/services/session/shared-vehicle';
import { initialPageKey } from './start-page';

/** Why a trip link can't be opened. Passed as navigation state to the page that shows the reason. */
export interface Refusal {
  message: string;
}

/** Messages that mean that the link can't be opened. Any other message may accompany a valid vehicle. */
const refusalMessages: unknown[] = [
  'Link Has Been Expired',
  'No Vehicle is Available',
  'Link Not Available',
  'Invalid Link',
];

/**
 * Storage key under which the page `/live-track` also looks for its message. It is the key of the start page, which is
 * free because guests have none.
 */
const guestMessageKey = initialPageKey;

/** Opens shared trip links, which show the trip of one vehicle without a login. */
@Injectable({ providedIn: 'root' })
export class TripLinks {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** Whether the app runs on the separate site for shared links, which some deployments have. */
  readonly isSharedLinkSite = location.origin === environment.host.sharedLink;
  private readonly isGuest = this.session.getText('login') !== 'true';
  /**
   * The trip of a guest who found it by its details, without a link. It is in the browser's history, so it survives a
   * reload.
   */
  private readonly knownTrip = this.isGuest
    ? (history.state as { knownTrip?: KnownTrip } | null)?.knownTrip
    : undefined;

  /** The key of the trip link that the app was opened with. */
  readonly linkKey = this.knownTrip ? undefined : findLinkKey(this.isGuest);

  /**
   * While this is `true`, the app renders no page. Otherwise, the login page would open first and end the guest's
   * session.
   */
  readonly isOpeningTrip = signal(!!this.linkKey || !!this.knownTrip);

  /** Opens the trip that the app was started for, if there is one. */
  async openTripIfRequested() {
    try {
      if (this.linkKey) await this.openLink(this.linkKey);
      else if (this.knownTrip) await this.reopenKnownTrip(this.knownTrip);
    } finally {
      this.isOpeningTrip.set(false);
    }
  }

  private async reopenKnownTrip(trip: KnownTrip) {
    const request = this.server.loadRecord<SharedVehicle>(buildKnownTripRequest(trip), { requiredField: 'vin' });
    const vehicle = await this.serverActions.withLoader(request);
    if (vehicle) return openKnownTrip(this.session, this.router, vehicle, trip);
    void this.dialogs.presentNoResponse();
    return this.openPage('/live-track');
  }

  private async openLink(key: string) {
    const request = get(serverPaths.tripLink, { key });
    const response = await this.serverActions.withLoader(
      this.server.loadRecord<SharedVehicle & Partial<Refusal>>(request, { anyOf: ['vin', 'message'] }),
    );
    if (!response) return this.reportNoResponse();
    const isRefused = !response.vin || refusalMessages.includes(response.message);
    if (isRefused) return this.showRefusal(htmlToText(response.message || 'No vehicle found'));

    const sharedVehicle: SharedVehicle = response;
    // Ignored if the user is logged in.
    const guestSession = { [initialPageKey]: 'livetrack', trip: sharedVehicle };
    giveAccessToSharedVehicle(this.session, sharedVehicle, guestSession);
    return this.openPage(`/livetrack/${encodeURIComponent(key)}`);
  }

  private reportNoResponse() {
    const message = 'The server did not answer. Please open the link again.';
    if (this.isSharedLinkSite) return this.showRefusal(message);
    // On other sites, stay on the login page, because the user may have an account.
    return this.dialogs.presentToast(message, 'error');
  }

  /** Shows the message on a page where the user can also find the trip by its details. */
  private showRefusal(message: string) {
    const isLoggedIn = this.session.getText('login') === 'true';
    if (!isLoggedIn) this.session.write(guestMessageKey, message);
    return this.openPage('/live-track', { message });
  }

  /**
   * Opens a page. For guests, it replaces the current history entry, so that the back button returns to where they
   * found the link, not to the login page.
   */
  private openPage(path: string, state?: Refusal) {
    return this.router.navigateByUrl(path, { replaceUrl: this.isGuest, state });
  }
}

/**
 * Finds the key of the trip link in the URL of the app. After a reload by a guest, only the page's path contains it.
 */
function findLinkKey(isGuest: boolean) {
  const linkKey = new URLSearchParams(location.search).get('link');
  if (linkKey !== null) return linkKey;
  return isGuest ? decodeUrl(location.hash).split('#/livetrack/')[1] : undefined;
}

/** Decodes a URL. Returns it unchanged if its encoding is invalid. */
function decodeUrl(url: string) {
  try {
    return decodeURIComponent(url);
  } catch {
    return url;
  }
}
