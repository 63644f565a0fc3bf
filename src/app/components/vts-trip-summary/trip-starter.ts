import { inject, Injectable } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { LiveFleet } from '@app/services/live/live-fleet';
import { post } from '@app/services/server/request';

const confirmationQuestion = { header: 'Are you sure?', message: 'It will start a new trip' };

/** Starts a new trip, either right away with no end time, or with start and end times that the user enters. */
@Injectable({ providedIn: 'root' })
export class TripStarter {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly questions = inject(Questions);

  /** Asks the user how to start the trip. Returns whether the server confirmed that it was added. */
  async startTrip(vin: string) {
    // Despite its label, "Custom" starts the trip right away, without asking for any times.
    const choice = await this.questions.choose('Do you want', ['Custom', 'Manual']);
    if (choice === 'Custom') return this.startNow(vin);
    if (choice === 'Manual') return this.startWithEnteredTimes(vin);
    return false;
  }

  private async startNow(vin: string) {
    if (!(await this.questions.ask(confirmationQuestion))) return false;
    const now = this.fleet.getVehicleTime(vin);
    const { accepted } = await this.sendTrip(vin, { start: formatStartTime(now), end: null });
    return accepted;
  }

  /**
   * Prompts for the start and end times. If they're invalid or the server refuses the trip, prompts again with the
   * user's `previousEntries` filled in.
   */
  private async startWithEnteredTimes(vin: string, previousEntries: Record<string, string> = {}): Promise<boolean> {
    const entries = await this.questions.ask({ ...confirmationQuestion, inputs: buildTimeInputs(previousEntries) });
    if (!entries) return false;
    const { fromdate, fromtime, todate, totime } = entries;
    const isComplete = fromdate && fromtime && todate && totime;
    const start = `${fromdate} ${fromtime}:00`;
    const end = `${todate} ${totime}:00`;
    const askAgain = () => this.startWithEnteredTimes(vin, entries);
    if (!isComplete || start >= end) {
      await this.dialogs.presentAlert('Alert', 'Please enter a start time, and a later end time.');
      return askAgain();
    }

    const { accepted, text: responseText } = await this.sendTrip(vin, { start, end });
    if (accepted) return true;
    // Without a clear response, the trip may have been added anyway. Don't prompt again, so the user can check the list
    // first.
    const mayHaveBeenAdded = responseText === undefined;
    return mayHaveBeenAdded ? false : askAgain();
  }

  private sendTrip(vin: string, { start, end }: { start: string; end: string | null }) {
    const startsNow = end === null;
    const trip = {
      vin,
      tripStarttime: start,
      tripEndtime: end,
      idle: null,
      running: null,
      status: 'active',
      odometer: null,
    };
    return this.serverActions.send(post('/report/add/tripsummary', trip), {
      successResponse: { 'Added Successfully': 'Trip started successfully..!' },
      refusalMessages: 'Contact support team',
      noResponseHint: 'Please check the active trips to see whether it was added.',
      showMessageAs: 'toast',
      // A trip that starts now has a different start time on each attempt, so we can't detect duplicates by comparing
      // requests.
      dedupeKey: startsNow ? `new trip of ${vin}` : undefined,
    });
  }
}

/** Builds the date and time inputs for a trip. Disabled text inputs serve as headings. */
function buildTimeInputs(entries: Record<string, string>) {
  const buildHeading = (text: string) => ({ type: 'text' as const, value: text, disabled: true });
  const buildField = (name: string, type: 'date' | 'time') => ({ name, type, value: entries[name] });
  return [
    buildHeading('From Date and Time'),
    buildField('fromdate', 'date'),
    buildField('fromtime', 'time'),
    buildHeading('To Date and Time'),
    buildField('todate', 'date'),
    buildField('totime', 'time'),
  ];
}

/**
 * Formats the start time of a trip that starts now, e.g. "2026-1-5 7:0:0". Unlike times that the user enters, it has no
 * leading zeros.
 */
function formatStartTime(start: Date) {
  const day = [start.getFullYear(), start.getMonth() + 1, start.getDate()].join('-');
  const time = [start.getHours(), start.getMinutes(), start.getSeconds()].join(':');
  return `${day} ${time}`;
}
