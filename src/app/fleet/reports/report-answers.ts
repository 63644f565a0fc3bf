import { inject, Injectable } from '@angular/core';
import { Session } from '@app/services/session/session';
import { Answer, Report } from './report';

/** The answer to the last report, where the result's page finds it. */
@Injectable({ providedIn: 'root' })
export class ReportAnswers {
  private readonly session = inject(Session);

  /** What was asked for last in this tab. */
  private last?: { route: string; answer: unknown; ending: number };

  /** What is too long for the browser's storage stays in memory, and the former answer does not stand in for it. */
  keep({ route, isPassing, rowsKey }: Report, answer: unknown, { rows }: Answer) {
    this.last = { route, answer, ending: this.session.endings };
    if (isPassing) this.session.adminLocalStorage.reportData = answer as unknown[];
    else this.session.writeText('reportsData', JSON.stringify(answer));
    if (rowsKey) this.session.write(rowsKey, rows);
  }

  /** Nothing when another report was asked for since. */
  of({ route, isPassing, read }: Report): Answer | undefined {
    const { last, session } = this;
    if (last?.ending === session.endings) return last.route === route ? read(last.answer) : undefined;
    return isPassing ? undefined : read(session.data('reportsData'));
  }
}
