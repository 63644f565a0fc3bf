import { inject, Injectable } from '@angular/core';
import { Session } from '@app/services/session/session';
import { ReportData, Report } from './report';

const getReportKey = (plateNo: string, { route }: Report) => `${plateNo}/${route}`;

/** Keeps the response to the last report request, so that the result page can show what the form has loaded. */
@Injectable({ providedIn: 'root' })
export class LastReport {
  private readonly session = inject(Session);

  /** The last response in this tab. Lost after a reload. */
  private lastResponse?: { reportKey: string; response: unknown; sessionNumber: number };

  /**
   * Keeps the response for the result page. Also stores it, so that the page survives a reload, unless the report has
   * `staysInMemory` or the storage has no room for it.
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
   * Copies the response to `adminLocalStorage`, where code outside this repository may read it. In spite of its name,
   * `adminLocalStorage` is in memory, and empty after a reload.
   */
  private shareWithExternalCode(response: unknown) {
    this.session.adminLocalStorage.reportData = response as unknown[];
  }

  /** Returns `undefined` if the last report was another one, or about another vehicle. */
  find(plateNo: string, report: Report): ReportData | undefined {
    const { lastResponse, session } = this;
    const reportKey = getReportKey(plateNo, report);
    if (lastResponse?.sessionNumber === session.sessionNumber) {
      return lastResponse.reportKey === reportKey ? report.parse(lastResponse.response) : undefined;
    }
    // This tab has loaded no report since its last reload, so use the stored one.
    return session.getText('reportsAddress') === reportKey ? report.parse(session.getData('reportsData')) : undefined;
  }
}
