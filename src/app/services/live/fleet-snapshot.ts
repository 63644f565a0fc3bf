import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, of, timeout } from 'rxjs';
import { environment } from '@env/environment';
import { post } from '../server/request';
import { Server } from '../server/server';
import { LiveFleet } from './live-fleet';
import { LiveMessage } from './live-record';
import { Session } from '../session/session';
import { monotonicNow } from '../monotonic-clock';
import { WebsocketService } from './websocket.service';

/** Milliseconds without messages after which the fleet is requested, if the live socket is down. */
const maxSilence = 10_000;

/** Timeout of the request for the fleet, in milliseconds. */
const requestTimeout = 30_000;

/** Loads all vehicles with a request: when the user refreshes a page, and while the live socket is down. */
@Injectable({ providedIn: 'root' })
export class FleetSnapshot {
  private readonly fleet = inject(LiveFleet);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly websocket = inject(WebsocketService);

  /** Whether the latest request got no usable response. */
  readonly failed = signal(false);
  /**
   * The earliest time from which a lack of messages counts as silence, as a `monotonicNow()` time. May be in the
   * future. While a request is in flight, silence only counts after its response.
   */
  private earliestSilenceStart: number | 'afterResponse' = 0;

  /** Reloads all vehicles. Returns whether the server responded. */
  async refresh() {
    const response = await this.loadFleet();
    if (response) this.fleet.applyMessage(response);
    return !!response;
  }

  /** Requests all vehicles again after a change on the server, through the live socket if possible. */
  requestUpdate() {
    if (!this.websocket.isReceiving()) return void this.refresh();
    const request = this.session.getData('dashboardWebSocketData');
    if (request) this.websocket.reSendRequest(request);
  }

  /**
   * Reloads the fleet whenever no messages arrive, until the calling component is destroyed. Pauses unless `isNeeded`.
   */
  pollWhenSilent(isNeeded = () => true) {
    // Give the socket five seconds to deliver the fleet before the first request.
    if (!this.fleet.loaded()) this.earliestSilenceStart = monotonicNow() - maxSilence / 2;
    const timer = setInterval(() => {
      if (isNeeded()) void this.loadIfSilent();
    }, 2000);
    inject(DestroyRef).onDestroy(() => clearInterval(timer));
  }

  private async loadIfSilent() {
    const isSocketWorking = this.websocket.isReceiving() && this.fleet.loaded();
    if (isSocketWorking || this.earliestSilenceStart === 'afterResponse') return;
    const { lastMessageAt } = this.fleet;
    const silenceDuration = monotonicNow() - Math.max(lastMessageAt, this.earliestSilenceStart);
    if (silenceDuration < maxSilence) return;
    const response = await this.loadFleet();
    const hasSocketSentNewerData = this.fleet.lastMessageAt !== lastMessageAt;
    if (response && !hasSocketSentNewerData) this.fleet.applyMessage(response);
  }

  private async loadFleet() {
    const { companyId, userId } = this.session.user();
    const request = post('/Dashboarddata/dashboard', {
      companyID: companyId,
      branchID: companyId,
      emailId: userId,
      Check: 'false',
      entryPoint: environment.app.entryPoint,
      dashboardMode: 'mobile',
    });
    const pendingResponse = this.server
      .loadRecord<LiveMessage>(request, { requiredField: 'liveDatas' })
      .pipe(timeout({ first: requestTimeout, with: () => of(null) }));
    const resumeSilenceCheck = this.pauseSilenceCheck();
    const response = await firstValueFrom(pendingResponse).finally(resumeSilenceCheck);
    const hasVehicles = !!response?.liveDatas;
    this.failed.set(!hasVehicles);
    return hasVehicles ? response : undefined;
  }

  /**
   * Stops counting silence while a request is in flight. Returns a function that resumes the count, after another pause
   * of the same length: on a slow connection, the socket may be loading the same data and needs time to finish.
   */
  private pauseSilenceCheck() {
    const startedAt = monotonicNow();
    this.earliestSilenceStart = 'afterResponse';
    return () => {
      const pauseDuration = Math.min(monotonicNow() - startedAt, requestTimeout);
      this.earliestSilenceStart = monotonicNow() + pauseDuration;
    };
  }
}
