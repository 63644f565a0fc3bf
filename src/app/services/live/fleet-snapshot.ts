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

/**
 * How long to go without fleet data before we request it over HTTP, in milliseconds. Doesn't apply while the live
 * socket is working.
 */
const maxSilence = 10_000;

/** Timeout for the fleet request, in milliseconds. */
const requestTimeout = 30_000;

/** Loads the whole fleet over HTTP, either on demand or as a fallback while the live socket is down. */
@Injectable({ providedIn: 'root' })
export class FleetSnapshot {
  private readonly fleet = inject(LiveFleet);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly websocket = inject(WebsocketService);

  /** Whether the last fleet request failed or got an unusable response. */
  readonly failed = signal(false);
  /**
   * Any silence before this `monotonicNow()` time is ignored. The time may be in the future. While a request is in
   * flight, it's `'afterResponse'`, which pauses polling.
   */
  private earliestSilenceStart: number | 'afterResponse' = 0;

  /** Reloads the whole fleet. Returns `false` if there was no usable response. */
  async refresh() {
    const requestedAt = monotonicNow();
    const response = await this.loadFleet();
    if (response) this.fleet.applyMessage(response, requestedAt);
    return !!response;
  }

  /**
   * Reloads the fleet when vehicles may have changed on the server. Uses the live socket if it's receiving data, and an
   * HTTP request otherwise.
   */
  requestUpdate() {
    if (!this.websocket.isReceiving()) return void this.refresh();
    const request = this.session.getData('dashboardWebSocketData');
    if (request) this.websocket.reSendRequest(request);
  }

  /**
   * Polls the fleet whenever the live socket isn't working, until the calling component is destroyed. Pauses while
   * `isNeeded` returns `false`.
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
   * Pauses the silence check while a request is in flight. The returned function restarts it, after a grace period as
   * long as the request took: on a slow connection, the socket may be loading the same data and needs time to finish.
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
