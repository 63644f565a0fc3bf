import { inject, Injectable } from '@angular/core';
import { Session } from '@app/services/session/session';
import { ReportData, Report } from './report';

const getKey = (plateNo: string, { route }: Report) => `${plateNo}/${route}`;

/** Browsers store about five million characters. Converting more to JSON would only freeze the page. */
const maxStoredLength = 5_000_000;
/** Estimates the length from the first 100 rows. */
const isTooLongToStore = (rows: readonly object[]) =>
  (JSON.stringify(rows.slice(0, 100)).length / 100) * rows.length > maxStoredLength;

/** Passes the response to the last report from the form to the result page. */
@Injectable({ providedIn: 'root' })
export class LastReport {
  private readonly session = inject(Session);

  /** The last response in this tab. */
  private last?: { key: string; response: unknown; sessionNumber: number };

  /** Also stores the response, so that the result page survives a reload. Long responses stay in memory only. */
  save(plateNo: string, report: Report, response: unknown, { rows }: ReportData) {
    const key = getKey(plateNo, report);
    this.last = { key, response, sessionNumber: this.session.sessionNumber };
    if (report.staysInMemory) {
      this.session.adminLocalStorage.reportData = response as unknown[];
    } else if (isTooLongToStore(rows)) {
      // After a reload, the result page must not show the previous report instead.
      this.session.remove('reportsData');
    } else {
      this.session.writeText('reportsData', JSON.stringify(response));
      this.session.write('reportsAddress', key);
    }
    if (report.rowsStorageKey) this.session.write(report.rowsStorageKey, rows);
  }

  /** Returns `undefined` if the last report was another one, or about another vehicle. */
  find(plateNo: string, report: Report): ReportData | undefined {
    const { last, session } = this;
    const key = getKey(plateNo, report);
    const isInMemory = last?.sessionNumber === session.sessionNumber;
    if (isInMemory) return last.key === key ? report.parse(last.response) : undefined;
    return session.getText('reportsAddress') === key ? report.parse(session.getData('reportsData')) : undefined;
  }
}
