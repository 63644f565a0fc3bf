import { inject, Injectable } from '@angular/core';
import { map, Observable } from 'rxjs';
import type { Alert } from '@app/components/alert-card/alert';
import type { ExecutiveSummary } from '@app/components/executive-summary-card/executive-summary';
import { addDays, toIsoDate } from '@app/services/dates';
import { LiveFleet } from '@app/services/live/live-fleet';
import { post, buildReportRequest } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { today, utcToday } from '@app/services/today';

/** The server may send this instead of an empty list if there are no alerts. */
const noAlertsText = '';

/** Loads a vehicle's alerts for today and its summary for yesterday. */
@Injectable({ providedIn: 'root' })
export class VehicleDay {
  private readonly fleet = inject(LiveFleet);
  private readonly rights = inject(Rights);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  todayAlerts(vin: string, { withAddresses }: { withAddresses: boolean }) {
    const utcDay = utcToday();
    const { userId } = this.session.user();
    const request = post('/alert/mobileAlert', {
      address: String(withAddresses),
      vin,
      userId,
      fromDate: utcDay,
      toDate: utcDay,
    });
    return this.server.loadList<Alert>(request, noAlertsText);
  }

  /**
   * Loads yesterday's summary. Emits `undefined` if there isn't one, or `null` if the server sent no usable response.
   */
  executiveSummary(vin: string): Observable<ExecutiveSummary | undefined | null> {
    // Reading the date makes the calling resource reload at midnight.
    today();
    const yesterday = toIsoDate(addDays(this.fleet.getVehicleTime(vin), -1));
    const request = buildReportRequest('/report/overallSummary', {
      vin,
      fromDate: yesterday,
      toDate: yesterday,
      ...this.session.user(),
    });
    return this.server.loadList<ExecutiveSummary>(request).pipe(map(summaries => summaries && findSummary(summaries)));
  }

  /**
   * Whether vehicles with this icon have a daily summary. Cold stores don't. Any icon that has its own card menu counts
   * as a cold store.
   */
  hasSummary(icon: string) {
    return !this.rights.hasOwnCard(icon);
  }
}

/** If there's no summary, the server sends an empty list or a list with an empty record. */
function findSummary(summaries: ExecutiveSummary[]) {
  const summary = summaries.at(0);
  const isEmpty = !summary || Object.keys(summary).length === 0;
  return isEmpty ? undefined : summary;
}
