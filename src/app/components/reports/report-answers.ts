import { inject, Injectable } from '@angular/core';
import { Session } from '@app/services/session/session';
import { ReportData, Report } from './report';

const addressOf = (plateNo: string, { route }: Report) => `${plateNo}/${route}`;

/** About as many letters as browsers store. To write out more would only hold up the page. */
const room = 5_000_000;
const isTooLong = (rows: readonly object[]) => (JSON.stringify(rows.slice(0, 100)).length / 100) * rows.length > room;

/** The answer to the last report, where the result's page finds it. */
@Injectable({ providedIn: 'root' })
export class LastReport {
  private readonly session = inject(Session);

  /** What was asked for last in this tab. */
  private last?: { address: string; answer: unknown; ending: number };

  /** What is too long for the browser's storage stays in memory, and the former answer does not stand in for it. */
  save(plateNo: string, report: Report, answer: unknown, { rows }: ReportData) {
    const address = addressOf(plateNo, report);
    this.last = { address, answer, ending: this.session.sessionNumber };
    if (report.staysInMemory) this.session.adminLocalStorage.reportData = answer as unknown[];
    else if (isTooLong(rows)) this.session.remove('reportsData');
    else {
      this.session.writeText('reportsData', JSON.stringify(answer));
      this.session.write('reportsAddress', address);
    }
    if (report.rowsStorageKey) this.session.write(report.rowsStorageKey, rows);
  }

  /** Nothing when another report was asked for since, or the same of another vehicle. */
  find(plateNo: string, report: Report): ReportData | undefined {
    const { last, session } = this;
    const address = addressOf(plateNo, report);
    if (last?.ending === session.sessionNumber) return last.address === address ? report.parse(last.answer) : undefined;
    return session.text('reportsAddress') === address ? report.parse(session.data('reportsData')) : undefined;
  }
}
