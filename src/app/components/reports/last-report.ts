import { inject, Injectable } from '@angular/core';
import { Session } from '@app/services/session/session';
import { ReportData, Report } from './report';

const getReportKey = (plateNo: string, { route }: Report) => `${plateNo}/${route}`;

/** Remembers the response to the last report request, so the result page can show it. */
@Injectable({ providedIn: 'root' })
export class LastReport {
  private readonly session = inject(Session);

  /** The last response that this tab has loaded. Doesn't survive a page reload. */
  private lastResponse?: { reportKey: string; response: unknown; sessionNumber: number };

  /**
   * Remembers the response for the result page. Unless the report has `staysInMemory` set, also saves it in the
   * session, so that the page can survive a reload if the browser's storage isn't full.
   */
  save(plateNo: string, report: Report, response: unknown, { rows }: ReportData) {
    const reportKey = getReportKey(plateNo, report);
    this.lastResponse = { reportKey, response, sessionNumber: this.session.sessionNumber };
    if (report.staysInMemory) {
      this.shareWithExternalCode(response);
    } else {
      this.session.writeText('reportsData', JSON.stringify(response));
      this.session.write('reportsAddress', reportKey);
    }
    if (report.rowsStorageKey) this.session.write(report.rowsStorageKey, rows);
  }

  /**
   * Copies the response to `adminLocalStorage`, in case code outside this repository reads it there. Despite its name,
   * `adminLocalStorage` is only kept in memory, so it's empty after a page reload.
   */
  private shareWithExternalCode(response: unknown) {
    this.session.adminLocalStorage.reportData = response as unknown[];
  }

  /**
   * Returns `undefined` if we don't have a response for this report and vehicle, for example because the user has since
   * run another report, or because a page reload lost it.
   */
  find(plateNo: string, report: Report): ReportData | undefined {
    const { lastResponse, session } = this;
    const reportKey = getReportKey(plateNo, report);
    if (lastResponse?.sessionNumber === session.sessionNumber) {
      return lastResponse.reportKey === reportKey ? report.parse(lastResponse.response) : undefined;
    }
    // This tab hasn't loaded a report in the current session, or has been reloaded since, so fall back to the stored
    // one.
    return session.getText('reportsAddress') === reportKey ? report.parse(session.getData('reportsData')) : undefined;
  }
}
