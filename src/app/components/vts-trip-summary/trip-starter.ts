import { inject, Injectable } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { LiveFleet } from '@app/services/live/live-fleet';
import { post } from '@app/services/server/request';

const startQuestion = { header: 'Are you sure?', message: 'It will start a new trip' };

/** Starts new trips, either now and without an end, or with a start and an end that the user enters. */
@Injectable({ providedIn: 'root' })
export class TripStarter {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly questions = inject(Questions);

  /** Asks the user how to start the trip. Returns whether the server has added it. */
  async startTrip(vin: string) {
    const choice = await this.questions.choose('Do you want', ['Custom', 'Manual']);
    if (choice === 'Manual') return this.startWithEnteredTimes(vin);
    if (choice !== 'Custom' || !(await this.questions.ask(startQuestion))) return false;
    const { accepted } = await this.sendTrip(vin, formatStartTime(this.fleet.getVehicleTime(vin)), null);
    return accepted;
  }

  /** Asks for both times, and again with the user's last entries if they are invalid or the server refuses them. */
  private async startWithEnteredTimes(vin: string, lastEntries: Record<string, string> = {}): Promise<boolean> {
    const title = (value: string) => ({ type: 'text' as const, value, disabled: true });
    const field = (name: string, type: 'date' | 'time') => ({ name, type, value: lastEntries[name] });
    const inputs = [
      title('From Date and Time'),
      field('fromdate', 'date'),
      field('fromtime', 'time'),
      title('To Date and Time'),
      field('todate', 'date'),
      field('totime', 'time'),
    ];
    const entries = await this.questions.ask({ ...startQuestion, inputs });
    if (!entries) return false;
    const { fromdate, fromtime, todate, totime } = entries;
    const [start, end] = [`${fromdate} ${fromtime}:00`, `${todate} ${totime}:00`];
    const isComplete = fromdate && fromtime && todate && totime;
    if (isComplete && start < end) {
      const { accepted, text } = await this.sendTrip(vin, start, end);
      const hasResponse = text !== undefined;
      // Without a response, the trip may have been added. The user has to check the list before trying again.
      if (accepted || !hasResponse) return accepted;
    } else {
      await this.dialogs.presentAlert('Alert', 'Please enter a start time, and a later end time.');
    }
    return this.startWithEnteredTimes(vin, entries);
  }

  private sendTrip(vin: string, tripStarttime: string, tripEndtime: string | null) {
    const trip = { vin, tripStarttime, tripEndtime, idle: null, running: null, status: 'active', odometer: null };
    return this.serverActions.send(post('/report/add/tripsummary', trip), {
      successResponse: { 'Added Successfully': 'Trip started successfully..!' },
      refusalMessages: 'Contact support team',
      howToCheck: 'Please check the active trips to see whether it was added.',
      showMessageAs: 'toast',
      // A trip without an end starts now, so a second attempt would differ in its start time.
      dedupeKey: tripEndtime ? undefined : `new trip of ${vin}`,
    });
  }
}

/** The server stores the starts of trips without leading zeros. */
const formatStartTime = (date: Date) =>
  `${[date.getFullYear(), date.getMonth() + 1, date.getDate()].join('-')} ${[date.getHours(), date.getMinutes(), date.getSeconds()].join(':')}`;
