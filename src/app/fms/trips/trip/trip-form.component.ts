import { Component, computed, inject, input, linkedSignal, untracked } from '@angular/core';
import { readonly, required, validate } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { anySuccess } from '@app/blocks/server-actions';
import { CardComponent } from '@app/blocks/card/card.component';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { notBefore, upToToday } from '@app/blocks/form/days';
import { mustBeOdometer, toNumberText } from '@app/blocks/form/numbers';
import { Editable, ifEditable, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { EntryWithType, Entry } from '@app/components/books/entry';
import { formatSignedAmount } from '@app/components/books/signed-amount';
import { Trip } from '@app/components/books/trip';
import { formatDateTime } from '@app/services/dates';
import { serverResource, listResource, mapResource } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { get, serverUrl, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { authorOf, ownerOf } from '../../shared/authorship';
import { FleetLists } from '../../shared/fleet-lists';
import { splitMoment } from '../../shared/split-moment';
import { tripRemoval } from '../../shared/removal';

/** Form to add or edit a trip. A trip can be saved when it starts, and its end is added later. */
@Component({
  selector: 'app-trip-form',
  imports: [ResourceStatusComponent, CardComponent, DataGridComponent, IonButton, recordParts],
  template: `
    @let entries = trip.entries;
    <app-record-form popup noun="trip" [record]="trip">
      <app-choice-field label="Vehicle" [choices]="value() ? [value()!.vin] : vehicles" [formField]="entries.plateNo" />
      <app-input label="Trip name" [formField]="entries.tripname" />
      <app-input label="Start location" [formField]="entries.startlocation" />
      <app-input
        label="Start odometer"
        inputmode="decimal"
        [hint]="value() ? '' : reading()"
        [formField]="entries.startdisttravel"
      />
      <app-input label="Start date" type="date" [formField]="entries.startdate" />
      <app-input label="Start time" type="time" [formField]="entries.starttime" />
      <app-input label="End location" [formField]="entries.endlocation" />
      <app-input
        label="End odometer"
        inputmode="decimal"
        [hint]="value() && !value()!.enddate ? reading() : ''"
        [formField]="entries.enddisttravel"
      />
      <app-input label="End date" type="date" [formField]="entries.enddate" />
      <app-input label="End time" type="time" [formField]="entries.endtime" />
      @if (summed(); as listed) {
        <section>
          <app-card heading="Income and expense" [details]="factsOf(listed)" />
          <app-resource-status emptyMessage="No income or expenses are recorded for this trip yet." [resource]="booked">
            <app-data-grid [rows]="booked.value()" [columns]="columns" />
          </app-resource-status>
        </section>
      }
      <ion-button foot fill="outline" (click)="empty()">Clear</ion-button>
    </app-record-form>
  `,
  styles: `
    section {
      grid-column: 1 / -1;
    }

    app-card {
      margin-bottom: 8px;
    }
  `,
})
export class TripFormComponent {
  private readonly session = inject(Session);
  private readonly fleet = inject(LiveFleet);
  private readonly lists = inject(FleetLists);

  readonly value = input<Editable<Trip>>();

  protected readonly vehicles = serverResource(() => this.lists.vehicles(this.session.user().userId), []);
  private readonly groups = (['Expense', 'Income'] as const).map(transaction => ({
    transaction,
    names: serverResource(() => (this.value() ? this.lists.groups(transaction) : undefined), []).value,
  }));
  private readonly entries = listResource<Entry>(() => {
    const tripname = this.value()?.tripname;
    const query = { companyid: this.session.user().companyId, tripname };
    const path = serverUrl('fmsUrl', '/incomeexpense/getIncomeAndExpense');
    return tripname ? get(path, query) : undefined;
  });
  /**
   * The trip's expenses and incomes. The server doesn't send their type, so it is derived from the group. If both types
   * have a group with the same name, the type stays empty.
   */
  protected readonly booked = mapResource(this.entries, entries =>
    entries.map((entry): Partial<EntryWithType> => {
      const [group, other] = this.groups.filter(({ names }) => names().includes(entry.incomeandexpense));
      return { ...entry, transaction: other ? undefined : group?.transaction };
    }),
  );
  protected readonly factsOf = ({ distance, duration, cost, status }: Trip) => [
    { label: 'Travel Distance', text: distance },
    { label: 'Time Duration', text: duration },
    { label: 'Cost', text: cost && formatSignedAmount(cost) },
    { label: 'Status', text: status },
  ];
  protected readonly columns: FieldColumn<Partial<EntryWithType>>[] = [
    { field: 'incomeandexpense', title: 'Group' },
    { field: 'cost', title: 'Cost', kind: 'amount' },
    { field: 'transaction', title: 'Type' },
    { field: 'transactiondt', title: 'Date', kind: 'date' },
  ];

  protected readonly trip = recordForm({
    record: () => ifEditable(this.value()),
    defaults: () => {
      const [startdate, starttime] = splitMoment(formatDateTime(new Date()));
      const end = { endlocation: '', enddate: '', endtime: '', enddisttravel: '' };
      return { plateNo: '', tripname: '', startlocation: '', startdate, starttime, startdisttravel: '', ...end };
    },
    fromRecord: ({ vin, startdate, startodometer, enddate, endodometer }) => {
      const [startDay, starttime] = splitMoment(startdate);
      const [endDay, endtime] = splitMoment(enddate);
      const start = { startdate: startDay, starttime, startdisttravel: startodometer };
      // Some servers send 0 if there is no reading at the end yet. Only accept 0 if the trip has ended and also started
      // at 0.
      const isRead = Number(endodometer) !== 0 || (endDay && Number(startodometer) === 0);
      const enddisttravel = isRead ? endodometer : '';
      return { plateNo: vin, ...start, enddate: endDay, endtime, enddisttravel };
    },
    numberFields: ['startdisttravel', 'enddisttravel'],
    optional: ['endlocation', 'enddate', 'endtime', 'enddisttravel'],
    allowStoredGaps: true,
    rules: trip => {
      // Read-only for existing trips, because expenses and incomes refer to the trip by its name.
      for (const fixed of [trip.plateNo, trip.tripname]) readonly(fixed, () => !!this.value());
      const now = () => this.now(this.trip.entries.plateNo().value());
      for (const day of [trip.startdate, trip.enddate]) upToToday(day, undefined, now);
      notBefore(trip.startdate, trip.enddate);
      // If the user edits the end of the trip, its date and time are required. Without them, the trip would stay open.
      // Stored trips without an end time can still be saved if their end isn't edited.
      const end = [trip.enddate, trip.endtime, trip.enddisttravel];
      for (const moment of [trip.enddate, trip.endtime])
        required(moment, {
          when: ({ stateOf, valueOf }) => end.some(part => valueOf(part)) && end.some(part => stateOf(part).dirty()),
        });
      validate(trip.endtime, ({ value, valueOf, stateOf }) => {
        const [start, end] = [valueOf(trip.starttime), value()];
        if (end && end < start && valueOf(trip.enddate) === valueOf(trip.startdate)) {
          return { kind: 'time', message: 'The end time is before the start time' };
        }
        const isTyped = [trip.enddate, trip.endtime].some(part => stateOf(part).dirty());
        const isToCome = end && `${valueOf(trip.enddate)} ${end}` > formatDateTime(this.now(valueOf(trip.plateNo)));
        return isTyped && isToCome ? { kind: 'time', message: 'This time is in the future' } : undefined;
      });
      mustBeOdometer(trip.startdisttravel);
      mustBeOdometer(trip.enddisttravel);
      validate(trip.enddisttravel, ({ value, valueOf }) =>
        value() && Number(toNumberText(value())) < Number(toNumberText(valueOf(trip.startdisttravel)))
          ? { kind: 'odometer', message: 'This is less than the start odometer' }
          : undefined,
      );
    },
    request: (entries, edited?: Trip) => {
      const user = this.session.user();
      return post(serverUrl('fmsUrl', provisionalPaths.tripSaving), {
        ...ownerOf(user),
        userid: '',
        id: String(edited?.id ?? ''),
        vin: entries.plateNo,
        tripname: entries.tripname,
        startlocation: entries.startlocation,
        startdate: `${entries.startdate} ${entries.starttime}`.trim(),
        startodometer: entries.startdisttravel,
        endlocation: entries.endlocation,
        enddate: `${entries.enddate} ${entries.endtime}`.trim(),
        endodometer: entries.enddisttravel,
        ...authorOf(user, !!edited),
      });
    },
    successResponse: (_, edited) => anySuccess(edited ? 'Trip Updated Successfully' : 'Trip Saved Successfully'),
    showMessageAs: 'toast',
    removal: tripRemoval(),
  });

  private now(plate: string) {
    return this.fleet.getVehicleTime(untracked(() => this.fleet.findByPlate(plate))?.vin);
  }

  /** The vehicle's current odometer reading, as a hint below the field. */
  protected readonly reading = computed(() => {
    const plate = this.trip.entries.plateNo().value();
    const odometer = this.fleet.findByPlate(plate)?.odometer;
    return odometer ? `Current reading: ${Math.round(odometer)}` : '';
  });

  /** The trip whose income and expenses are shown below the form. `undefined` once the form has been cleared. */
  protected readonly summed = linkedSignal(() => this.value());

  /** Clears all fields. A trip that is being edited keeps its vehicle and name. */
  protected empty() {
    this.summed.set(undefined);
    const nothing = { startlocation: '', startdate: '', starttime: '', startdisttravel: '' };
    const end = { endlocation: '', enddate: '', endtime: '', enddisttravel: '' };
    const { vin: plateNo = '', tripname = '' } = this.trip.editedRecord() ?? {};
    this.trip.entries().reset({ plateNo, tripname, ...nothing, ...end });
  }
}
