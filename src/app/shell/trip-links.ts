import { inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { environment } from '@env/environment';
import { ServerActions } from '@app/blocks/server-actions';
import { Dialogs } from '@app/services/dialogs';
import { htmlToText } from '@app/services/html-to-text';
import { assumedPaths } from '@app/services/server/assumed-paths';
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

/** Other messages may come with the vehicle. */
const refusals: unknown[] = ['Link Has Been Expired', 'No Vehicle is Available', 'Link Not Available', 'Invalid Link'];

/** A damaged address is taken as it stands. */
function decoded(address: string) {
  try {
    return decodeURIComponent(address);
  } catch {
    return address;
  }
}

/** Links that show somebody without a login the trip of one vehicle. */
@Injectable({ providedIn: 'root' })
export class TripLinks {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** An installation may have a site for such links alone. */
  readonly isOnOwnSite = location.origin === environment.host.sharedLink;
  private readonly isGuest = this.session.text('login') !== 'true';
  /** Of a guest who found the vehicle without a link. The browser keeps it over a reload. */
  private readonly knownTrip = this.isGuest
    ? (history.state as { knownTrip?: KnownTrip } | null)?.knownTrip
    : undefined;

  /** The key of the link that the app was opened with. A reload has it in the address of the page only. */
  readonly key = this.knownTrip
    ? undefined
    : (new URLSearchParams(location.search).get('link') ??
      (this.isGuest ? decoded(location.hash).split('#/livetrack/')[1] : undefined));

  /** No page shows yet: without a good link it is the login page, which would end the visit. */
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
      this.server.record<SharedVehicle>(buildKnownTripRequest(trip), 'vin'),
    );
    if (vehicle) return openKnownTrip(this.session, this.router, vehicle, trip);
    void this.dialogs.presentNoResponse();
    return this.show('/live-track');
  }

  private async open(key: string) {
    const request = this.server.record<SharedVehicle & Partial<Refusal>>(get(assumedPaths.tripLink, { key }), [
      'vin',
      'message',
    ]);
    const answer = await this.serverActions.withLoader(request);
    if (!answer) {
      const message = 'The server did not answer. Please open the link again.';
      // Elsewhere the login is there for whoever has one.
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
    if (this.session.text('login') !== 'true') this.session.write('inItPage', message);
    return this.show('/live-track', { message });
  }

  /** A guest's way back leads to where he found the link, and not to the login, which he has none for. */
  private show(address: string, state?: Refusal) {
    return this.router.navigateByUrl(address, { replaceUrl: this.isGuest, state });
  }
}
