import { inject, Injectable } from '@angular/core';
import { map, Observable } from 'rxjs';
import { environment } from '@env/environment';
import type { Alert } from '@app/components/alert-card/alert';
import type { ExecutiveSummary } from '@app/components/executive-summary-card/executive-summary-card.component';
import { AjaxService, FailureRecord } from '@app/services/server/ajax.service';
import { dayText, utcDayText } from '@app/services/dates';
import { parseJson, Session } from '@app/services/session/session';

/** What the server knows of one vehicle's last days. */
@Injectable({ providedIn: 'root' })
export class VehicleDay {
  private readonly ajax = inject(AjaxService);
  private readonly session = inject(Session);

  todayAlerts(vin: string, address: 'true' | 'false'): Observable<Alert[] | null> {
    const today = utcDayText(new Date());
    return this.ajax.ajaxPostWithBody<Alert[]>(`${environment.serverUrl.web}/alert/mobileAlert`, {
      address,
      vin,
      userId: this.session.text('userName'),
      fromDate: today,
      toDate: today,
    });
  }

  /** Yesterday's summary, or nothing where the server has none; null without an answer. */
  executiveSummary(vin: string): Observable<ExecutiveSummary | undefined | null> {
    const day = new Date();
    day.setDate(day.getDate() - 1);
    const yesterday = dayText(day);
    const request = {
      vin,
      fromDate: yesterday,
      toDate: yesterday,
      companyId: this.session.text('corpId'),
      userId: this.session.text('userName'),
    };
    return new Observable<ExecutiveSummary[] | FailureRecord>(answer =>
      this.ajax.ajaxReportServices<ExecutiveSummary[]>('/report/overallSummary', request, '', report => {
        answer.next(report);
        answer.complete();
      }),
    ).pipe(
      map(report => {
        if (!Array.isArray(report)) return null;
        return report[0]?.stopDuration ? report[0] : undefined;
      }),
    );
  }

  /** The time to the next maintenance, in the server's words. */
  scheduleMaintenance(vin: string): Observable<string> {
    const url = `${environment.serverUrl.web}/site/get/Schedulemaintenance?vin=${encodeURIComponent(vin)}`;
    return this.ajax
      .ajaxGet<{ timeToNextMaintenance?: string }[]>(url)
      .pipe(map(schedules => schedules?.[0]?.timeToNextMaintenance ?? '--'));
  }

  /** Kinds with card actions of their own are cold stores, which have temperatures in place of a summary. */
  hasSummary(icon: string) {
    const menus = parseJson<Record<string, string[]>>(this.session.data('loginData')?.[1].cardmenu);
    return !menus?.[icon];
  }
}
