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

/** Server messages that mean the link can't be opened. Any other message may come with a valid vehicle. */
const refusalMessages: unknown[] = [
  'Link Has Been Expired',
  'No Vehicle is Available',
  'Link Not Available',
  'Invalid Link',
];

/**
 * The page `/live-track` also looks for its message under this storage key. The key is really meant for the start page,
 * which guests don't have.
 */
const guestMessageKey = initialPageKey;

/** Opens shared trip links, which let people follow a vehicle's trip without logging in. */
@Injectable({ providedIn: 'root' })
export class TripLinks {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** Whether the app is running on the separate site that some deployments have for shared links. */
  readonly isSharedLinkSite = location.origin === environment.host.sharedLink;
  private readonly isGuest = this.session.getText('login') !== 'true';
  /**
   * The trip that a guest looked up by its details, without a link. Kept in the history state, so it survives a reload.
   */
  private readonly knownTrip = this.isGuest
    ? (history.state as { knownTrip?: KnownTrip } | null)?.knownTrip
    : undefined;

  /** Key of the trip link that the app was opened with, if any. */
  readonly linkKey = this.knownTrip ? undefined : findLinkKey(this.isGuest);

  /**
   * While this is `true`, the app doesn't render any page. Otherwise, the login page might open first and end the
   * guest's session.
   */
  readonly isOpeningTrip = signal(!!this.linkKey || !!this.knownTrip);

  /** Opens the shared trip if the app was started with a trip link, or if a guest has reloaded the trip's page. */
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
    // `giveAccessToSharedVehicle` ignores these values if the user is logged in.
    const guestSession = { [initialPageKey]: 'livetrack', trip: sharedVehicle };
    giveAccessToSharedVehicle(this.session, sharedVehicle, guestSession);
    return this.openPage(`/livetrack/${encodeURIComponent(key)}`);
  }

  private reportNoResponse() {
    const message = 'The server did not answer. Please open the link again.';
    if (this.isSharedLinkSite) return this.showRefusal(message);
    // On other sites, the user may have an account, so stay on the current page, e.g. the login.
    return this.dialogs.presentToast(message, 'error');
  }

  /** Opens a page that shows the message and lets the user look up the trip by its details. */
  private showRefusal(message: string) {
    const isLoggedIn = this.session.getText('login') === 'true';
    if (!isLoggedIn) this.session.write(guestMessageKey, message);
    return this.openPage('/live-track', { message });
  }

  /**
   * Opens a page. For guests, it replaces the current history entry, so that the back button takes them to where they
   * found the link instead of the login page.
   */
  private openPage(path: string, state?: Refusal) {
    return this.router.navigateByUrl(path, { replaceUrl: this.isGuest, state });
  }
}

/**
 * Gets the trip link's key from the `link` parameter in the URL. Opening the trip's page removes the parameter, so if a
 * guest reloads that page, we read the key from its path instead.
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
