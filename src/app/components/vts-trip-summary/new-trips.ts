import { inject, Injectable } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { LiveFleet } from '@app/services/live/live-fleet';
import { post } from '@app/services/server/request';

const question = { header: 'Are you sure?', message: 'It will start a new trip' };

/** Starts trips: now and without an end, or at the times that somebody types. */
@Injectable({ providedIn: 'root' })
export class TripStarter {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly questions = inject(Questions);

  /** Tells whether the server has taken it. */
  async startTrip(vin: string) {
    const way = await this.questions.choose('Do you want', ['Custom', 'Manual']);
    if (way === 'Manual') return this.startTyped(vin);
    return (
      way === 'Custom' &&
      !!(await this.questions.ask(question)) &&
      (await this.send(vin, startText(this.fleet.now(vin)), null)).accepted
    );
  }

  /** Asks again, with what was typed, until both times are in their order and the server has taken them. */
  private async startTyped(vin: string, typed: Record<string, string> = {}): Promise<boolean> {
    const title = (value: string) => ({ type: 'text' as const, value, disabled: true });
    const field = (name: string, type: 'date' | 'time') => ({ name, type, value: typed[name] });
    const inputs = [
      title('From Date and Time'),
      field('fromdate', 'date'),
      field('fromtime', 'time'),
      title('To Date and Time'),
      field('todate', 'date'),
      field('totime', 'time'),
    ];
    const answer = await this.questions.ask({ ...question, inputs });
    if (!answer) return false;
    const { fromdate, fromtime, todate, totime } = answer;
    const [begin, end] = [`${fromdate} ${fromtime}:00`, `${todate} ${totime}:00`];
    if (fromdate && fromtime && todate && totime && begin < end) {
      // Without an answer the trip may be there, which only the list can tell.
      const { accepted, text } = await this.send(vin, begin, end);
      if (accepted || text === undefined) return accepted;
    } else await this.dialogs.presentAlert('Alert', 'Please enter a start time, and a later end time.');
    return this.startTyped(vin, answer);
  }

  private send(vin: string, tripStarttime: string, tripEndtime: string | null) {
    const trip = { vin, tripStarttime, tripEndtime, idle: null, running: null, status: 'active', odometer: null };
    return this.serverActions.send(post('/report/add/tripsummary', trip), {
      accepted: { 'Added Successfully': 'Trip started successfully..!' },
      refused: 'Contact support team',
      howToCheck: 'Please check the active trips to see whether it was added.',
      showAs: 'toast',
      // One without an end begins at the moment of its sending.
      dedupeKey: tripEndtime ? undefined : `new trip of ${vin}`,
    });
  }
}

/** Without leading zeros, as the server keeps it. */
const startText = (now: Date) =>
  `${[now.getFullYear(), now.getMonth() + 1, now.getDate()].join('-')} ${[now.getHours(), now.getMinutes(), now.getSeconds()].join(':')}`;
