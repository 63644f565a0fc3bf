import { inject, Injectable } from '@angular/core';
import { map, Observable } from 'rxjs';
import type { Alert } from '@app/components/alert-card/alert';
import type { ExecutiveSummary } from '@app/components/executive-summary-card/executive-summary';
import { addDays, isoDate } from '@app/services/dates';
import { LiveFleet } from '@app/services/live/live-fleet';
import { post, reportRequest } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { today, utcToday } from '@app/services/today';

/** What the server knows of one vehicle's last days. */
@Injectable({ providedIn: 'root' })
export class VehicleDay {
  private readonly fleet = inject(LiveFleet);
  private readonly rights = inject(Rights);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  todayAlerts(vin: string, address: 'true' | 'false') {
    const day = utcToday();
    const { userId } = this.session.user();
    const request = { address, vin, userId, fromDate: day, toDate: day };
    return this.server.list<Alert>(post('/alert/mobileAlert', request), '');
  }

  /** Yesterday's summary, or nothing where the server has none; null without an answer. */
  executiveSummary(vin: string): Observable<ExecutiveSummary | undefined | null> {
    // Whoever shows it asks again at midnight.
    today();
    const yesterday = isoDate(addDays(this.fleet.now(vin), -1));
    const request = reportRequest('/report/overallSummary', {
      vin,
      fromDate: yesterday,
      toDate: yesterday,
      ...this.session.user(),
    });
    return this.server
      .list<ExecutiveSummary>(request)
      .pipe(map(rows => rows && (Object.keys(rows[0] ?? {}).length ? rows[0] : undefined)));
  }

  /** Kinds with card actions of their own are cold stores, which have temperatures in place of a summary. */
  hasSummary(icon: string) {
    return !this.rights.hasOwnCard(icon);
  }
}
