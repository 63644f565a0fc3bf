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

/** How long the fleet may be silent without a live socket, in milliseconds, before a request asks for it. */
const patience = 10_000;

/** How long that request may take. */
const longest = 30_000;

/** All vehicles by request: for a refresh by hand, and in place of a socket that is down. */
@Injectable({ providedIn: 'root' })
export class FleetSnapshot {
  private readonly fleet = inject(LiveFleet);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly websocket = inject(WebsocketService);

  /** Whether the newest request had no answer. */
  readonly failed = signal(false);
  /** Since when the silence counts after the newest request, or that it is on its way. */
  private asked: number | 'now' = 0;

  /** Tells whether the server answered. */
  async refresh() {
    const answer = await this.ask();
    if (answer) this.fleet.applyMessage(answer);
    return !!answer;
  }

  /** Has all vehicles sent anew, after one of them has changed on the server. */
  requestUpdate() {
    if (!this.websocket.live()) return void this.refresh();
    const request = this.session.data('dashboardWebSocketData');
    if (request) this.websocket.reSendRequest(request);
  }

  /** Keeps the fleet from growing old for as long as the calling component lives, and needs it. */
  pollWhenSilent(isNeeded = () => true) {
    // At first the socket gets a little time to answer.
    if (!this.fleet.loaded()) this.asked = monotonicNow() - patience / 2;
    const timer = setInterval(() => isNeeded() && void this.askIfSilent(), 2000);
    inject(DestroyRef).onDestroy(() => clearInterval(timer));
  }

  private async askIfSilent() {
    if (this.asked === 'now' || (this.websocket.live() && this.fleet.loaded())) return;
    const { lastMessageAt } = this.fleet;
    if (monotonicNow() - Math.max(lastMessageAt, this.asked) < patience) return;
    const answer = await this.ask();
    // What the socket has told meanwhile is newer.
    if (answer && this.fleet.lastMessageAt === lastMessageAt) this.fleet.applyMessage(answer);
  }

  private async ask() {
    const { companyId, userId } = this.session.user();
    const began = monotonicNow();
    this.asked = 'now';
    const answer = await firstValueFrom(
      this.server
        .record<LiveMessage>(
          post('/Dashboarddata/dashboard', {
            companyID: companyId,
            branchID: companyId,
            emailId: userId,
            Check: 'false',
            entryPoint: environment.app.entryPoint,
            dashboardMode: 'mobile',
          }),
          'liveDatas',
        )
        .pipe(timeout({ first: longest, with: () => of(null) })),
    ).finally(() => {
      // On a slow line, the socket may be bringing the same fleet. So it has the line for itself as long as this took.
      this.asked = monotonicNow() + Math.min(monotonicNow() - began, longest);
    });
    this.failed.set(!answer?.liveDatas);
    return answer?.liveDatas ? answer : undefined;
  }
}
