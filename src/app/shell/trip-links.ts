import { inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { environment } from '@env/environment';
import { ServerActions } from '@app/blocks/server-actions';
import { Dialogs } from '@app/services/dialogs';
import { htmlToText } from '@app/services/html-to-text';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import type { SharedVehicle } from '@app/services/session/login-response';
import { Session } from '@app/services/session/session';
import {
  followSharedVehicle,
  KnownTrip,
  buildKnownTripRequest,
  openKnownTrip,
} from '@app/services/session/shared-vehicle';

export interface Refusal {
  message: string;
}

/** Messages that mean that the link can't be opened. Any other message may accompany a valid vehicle. */
const refusals: unknown[] = ['Link Has Been Expired', 'No Vehicle is Available', 'Link Not Available', 'Invalid Link'];

/** Decodes a part of a URL. Returns it unchanged if its encoding is invalid. */
function decoded(address: string) {
  try {
    return decodeURIComponent(address);
  } catch {
    return address;
  }
}

/** Opens shared trip links, which show the trip of one vehicle without a login. */
@Injectable({ providedIn: 'root' })
export class TripLinks {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** Whether the app runs on the separate site for shared links, which some deployments have. */
  readonly isOnOwnSite = location.origin === environment.host.sharedLink;
  private readonly isGuest = this.session.getText('login') !== 'true';
  /**
   * The trip of a guest who found it by its details, without a link. It is in the browser's history, so it survives a
   * reload.
   */
  private readonly knownTrip = this.isGuest
    ? (history.state as { knownTrip?: KnownTrip } | null)?.knownTrip
    : undefined;

  /** The key of the trip link that the app was opened with. After a reload, it is only in the URL of the page. */
  readonly key = this.knownTrip
    ? undefined
    : (new URLSearchParams(location.search).get('link') ??
      (this.isGuest ? decoded(location.hash).split('#/livetrack/')[1] : undefined));

  /**
   * While this is `true`, the app renders no page. Otherwise, the login page would open first and end the guest's
   * session.
   */
  readonly isChecking = signal(!!this.key || !!this.knownTrip);

  async check() {
    try {
      if (this.key) await this.open(this.key);
      else if (this.knownTrip) await this.find(this.knownTrip);
    } finally {
      this.isChecking.set(false);
    }
  }

  private async find(trip: KnownTrip) {
    const vehicle = await this.serverActions.withLoader(
      this.server.loadRecord<SharedVehicle>(buildKnownTripRequest(trip), 'vin'),
    );
    if (vehicle) return openKnownTrip(this.session, this.router, vehicle, trip);
    void this.dialogs.presentNoResponse();
    return this.show('/live-track');
  }

  private async open(key: string) {
    const request = this.server.loadRecord<SharedVehicle & Partial<Refusal>>(get(provisionalPaths.tripLink, { key }), [
      'vin',
      'message',
    ]);
    const answer = await this.serverActions.withLoader(request);
    if (!answer) {
      const message = 'The server did not answer. Please open the link again.';
      // On other sites, stay on the login page, because the user may have an account.
      if (this.isOnOwnSite) return this.explain(message);
      return this.dialogs.presentToast(message, 'refusal');
    }
    if (!answer.vin || refusals.includes(answer.message)) {
      return this.explain(htmlToText(answer.message || 'No vehicle found'));
    }
    followSharedVehicle(this.session, answer, { inItPage: 'livetrack', trip: answer });
    return this.show(`/livetrack/${encodeURIComponent(key)}`);
  }

  private explain(message: string) {
    if (this.session.getText('login') !== 'true') this.session.write('inItPage', message);
    return this.show('/live-track', { message });
  }

  /**
   * Opens a page. For guests, it replaces the current history entry, so that the back button returns to where they
   * found the link, not to the login page.
   */
  private show(address: string, state?: Refusal) {
    return this.router.navigateByUrl(address, { replaceUrl: this.isGuest, state });
  }
}
