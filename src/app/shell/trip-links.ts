import { inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { Answers } from '@app/blocks/answers';
import { LiveRecord } from '@app/services/live/live-record';
import { openPaths } from '@app/services/server/open-paths';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { IoDefinition } from '@app/services/session/login-response';
import { Session } from '@app/services/session/session';

export interface Refusal {
  message: string;
}
export type SharedVehicle = LiveRecord & { userName: string; staticIODatas: Record<string, IoDefinition[]> };

/** Links that show somebody without a login the trip of one vehicle. */
@Injectable({ providedIn: 'root' })
export class TripLinks {
  private readonly answers = inject(Answers);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** The key of the link that the app was opened with. A reload has it in the address of the page only. */
  readonly key =
    new URLSearchParams(location.search).get('link') ??
    (this.session.text('inItPage') === 'livetrack'
      ? decodeURIComponent(location.hash).split('#/livetrack/')[1]
      : undefined);

  /** No page shows yet: without a good link it is the login page, which would end the visit. */
  readonly isChecking = signal(!!this.key);

  async check() {
    if (this.key) await this.open(this.key).finally(() => this.isChecking.set(false));
  }

  private async open(key: string) {
    const request = this.server.record<SharedVehicle | Refusal>(get(openPaths.tripLink, { key }));
    const answer = await this.answers.behindLoader(request);
    if (!answer) return;
    const { session } = this;
    if ('message' in answer) {
      session.write('inItPage', answer.message);
      return this.router.navigateByUrl('/live-track');
    }
    session.write('trip', { ...answer });
    session.write('selectedVin', answer);
    // Whoever is logged in follows the link as the user of the own company.
    if (session.text('login') !== 'true') {
      session.write('inItPage', 'livetrack');
      session.write('userName', answer.userName);
      session.write('corpId', answer.userName);
      session.write('staticIOData', answer.staticIODatas);
    }
    return this.router.navigateByUrl(`/livetrack/${encodeURIComponent(key)}`);
  }
}
