import { Component, computed, inject, input, linkedSignal, untracked } from '@angular/core';
import { FieldContext, readonly, required, SchemaPathTree, validate } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { anySuccess } from '@app/blocks/server-actions';
import { CardComponent } from '@app/blocks/card/card.component';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { notBefore, upToToday } from '@app/blocks/form/days';
import { mustBeOdometer, toNumberText } from '@app/blocks/form/numbers';
import { Editable, ifExisting, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { Entry, EntryWithType, Transaction } from '@app/components/books/entry';
import { formatSignedAmount } from '@app/components/books/signed-amount';
import { Trip } from '@app/components/books/trip';
import { formatDateTime } from '@app/services/dates';
import { serverResource, listResource, mapResource } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import { serverPaths } from '@app/services/server/server-paths';
import { get, serverUrl, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { buildAuthorFields, buildOwnerFields } from '../../shared/record-fields';
import { FleetLists } from '../../shared/fleet-lists';
import { splitDateTime } from '../../shared/split-date-time';
import { createTripRemoval } from '../../shared/record-removal';

/** Form for adding and editing trips. Users can save a trip when it starts and fill in its end later. */
@Component({
  selector: 'app-trip-form',
  imports: [ResourceStatusComponent, CardComponent, DataGridComponent, IonButton, recordParts],
  template: `
    @let fields = tripForm.entries;
    <app-record-form popup noun="trip" [record]="tripForm">
      <app-choice-field
        label="Vehicle"
        [choices]="value() ? [value()!.vin] : plateNumbers"
        [formField]="fields.plateNo"
      />
      <app-input label="Trip name" [formField]="fields.tripname" />
      <app-input label="Start location" [formField]="fields.startlocation" />
      <app-input
        label="Start odometer"
        inputmode="decimal"
        [hint]="value() ? '' : currentOdometerHint()"
        [formField]="fields.startdisttravel"
      />
      <app-input label="Start date" type="date" [formField]="fields.startdate" />
      <app-input label="Start time" type="time" [formField]="fields.starttime" />
      <app-input label="End location" [formField]="fields.endlocation" />
      <app-input
        label="End odometer"
        inputmode="decimal"
        [hint]="value() && !value()!.enddate ? currentOdometerHint() : ''"
        [formField]="fields.enddisttravel"
      />
      <app-input label="End date" type="date" [formField]="fields.enddate" />
      <app-input label="End time" type="time" [formField]="fields.endtime" />
      @if (summarizedTrip(); as storedTrip) {
        <section>
          <app-card heading="Income and expense" [details]="buildTripDetails(storedTrip)" />
          <app-resource-status
            emptyMessage="No income or expenses are recorded for this trip yet."
            [resource]="entriesWithType"
          >
            <app-data-grid [rows]="entriesWithType.value()" [columns]="entryColumns" />
          </app-resource-status>
        </section>
      }
      <ion-button foot fill="outline" (click)="clearFields()">Clear</ion-button>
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
  private readonly liveFleet = inject(LiveFleet);
  private readonly fleetLists = inject(FleetLists);

  /** The trip to edit, or `undefined` when adding a new one. */
  readonly value = input<Editable<Trip>>();

  protected readonly plateNumbers = serverResource(
    () => this.fleetLists.loadPlateNumbers(this.session.user().userId),
    [],
  );
  private readonly expenseGroups = this.groupNamesResource('Expense');
  private readonly incomeGroups = this.groupNamesResource('Income');
  private readonly entries = listResource<Entry>(() => {
    const tripname = this.value()?.tripname;
    if (!tripname) return undefined;
    const query = { companyid: this.session.user().companyId, tripname };
    return get(serverUrl('fmsUrl', '/incomeexpense/getIncomeAndExpense'), query);
  });
  /**
   * The trip's expenses and incomes. The server doesn't say which is which, so we work out the type from the group
   * name.
   */
  protected readonly entriesWithType = mapResource(this.entries, entries =>
    entries.map((entry): Partial<EntryWithType> => ({
      ...entry,
      transaction: this.findTransaction(entry.incomeandexpense),
    })),
  );
  protected readonly entryColumns: FieldColumn<Partial<EntryWithType>>[] = [
    { field: 'incomeandexpense', title: 'Group' },
    { field: 'cost', title: 'Cost', kind: 'amount' },
    { field: 'transaction', title: 'Type' },
    { field: 'transactiondt', title: 'Date', kind: 'date' },
  ];

  protected readonly tripForm = recordForm({
    editedRecord: () => ifExisting(this.value()),
    defaults: () => {
      const [startdate, starttime] = splitDateTime(formatDateTime(new Date()));
      return { ...emptyFields, startdate, starttime };
    },
    fromRecord: trip => {
      const [startdate, starttime] = splitDateTime(trip.startdate);
      const [enddate, endtime] = splitDateTime(trip.enddate);
      return {
        plateNo: trip.vin,
        startdate,
        starttime,
        startdisttravel: trip.startodometer,
        enddate,
        endtime,
        enddisttravel: hasEndOdometer(trip) ? trip.endodometer : '',
      };
    },
    numberFields: ['startdisttravel', 'enddisttravel'],
    optionalFields: ['endlocation', 'enddate', 'endtime', 'enddisttravel'],
    allowMissingStoredValues: true,
    rules: fields => {
      // An existing trip keeps its vehicle and name. Its expenses and incomes refer to the trip by name.
      readonly(fields.plateNo, () => !!this.value());
      readonly(fields.tripname, () => !!this.value());
      const getNow = () => this.getVehicleTime(this.tripForm.entries.plateNo().value());
      upToToday(fields.startdate, { getToday: getNow });
      upToToday(fields.enddate, { getToday: getNow });
      notBefore(fields.startdate, fields.enddate);
      requireCompleteEnd(fields);
      this.addEndTimeRule(fields);
      addOdometerRules(fields);
    },
    request: (fields, editedTrip?: Trip) => {
      const user = this.session.user();
      return post(serverUrl('fmsUrl', serverPaths.tripSaving), {
        ...buildOwnerFields(user),
        userid: '',
        id: String(editedTrip?.id ?? ''),
        vin: fields.plateNo,
        tripname: fields.tripname,
        startlocation: fields.startlocation,
        startdate: `${fields.startdate} ${fields.starttime}`.trim(),
        startodometer: fields.startdisttravel,
        endlocation: fields.endlocation,
        enddate: `${fields.enddate} ${fields.endtime}`.trim(),
        endodometer: fields.enddisttravel,
        ...buildAuthorFields(user, editedTrip ? 'updated' : 'created'),
      });
    },
    successResponse: (_, editedTrip) =>
      anySuccess({ message: editedTrip ? 'Trip Updated Successfully' : 'Trip Saved Successfully' }),
    showMessageAs: 'toast',
    removal: createTripRemoval(),
  });

  /** Hint with the vehicle's current odometer reading. Empty if the reading is missing or 0. */
  protected readonly currentOdometerHint = computed(() => {
    const plateNo = this.tripForm.entries.plateNo().value();
    const odometer = this.liveFleet.findByPlate(plateNo)?.odometer;
    return odometer ? `Current reading: ${Math.round(odometer)}` : '';
  });

  /**
   * The trip whose income and expenses appear below the fields. `undefined` for a new trip, or once the user has
   * cleared the form.
   */
  protected readonly summarizedTrip = linkedSignal(() => this.value());

  protected buildTripDetails({ distance, duration, cost, status }: Trip) {
    return [
      { label: 'Travel Distance', text: distance },
      { label: 'Time Duration', text: duration },
      { label: 'Cost', text: cost && formatSignedAmount(cost) },
      { label: 'Status', text: status },
    ];
  }

  /** Clears the form, but keeps the vehicle and name of an existing trip. */
  protected clearFields() {
    this.summarizedTrip.set(undefined);
    const { vin: plateNo = '', tripname = '' } = this.tripForm.editedRecord() ?? {};
    this.tripForm.entries().reset({ ...emptyFields, plateNo, tripname });
  }

  /**
   * Loads the names of the company's expense or income groups. Skipped for a new trip, where we don't list any entries.
   */
  private groupNamesResource(transaction: Transaction) {
    return serverResource(() => (this.value() ? this.fleetLists.loadGroupNames(transaction) : undefined), []);
  }

  /**
   * Works out whether a group is for expenses or incomes. Returns `undefined` if both lists of groups contain the name,
   * or if neither does.
   */
  private findTransaction(groupName: string): Transaction | undefined {
    const isExpense = this.expenseGroups.value().includes(groupName);
    const isIncome = this.incomeGroups.value().includes(groupName);
    if (isExpense === isIncome) return undefined;
    return isExpense ? 'Expense' : 'Income';
  }

  /**
   * Rejects an end time that's before the start time on the same day. If the user has edited the end, it can't be in
   * the future either.
   */
  private addEndTimeRule({ plateNo, startdate, starttime, enddate, endtime }: TripFields) {
    validate(endtime, ({ value: endTime, valueOf, stateOf }) => {
      if (!endTime()) return undefined;
      const endsOnStartDate = valueOf(enddate) === valueOf(startdate);
      const isBeforeStart = endsOnStartDate && endTime() < valueOf(starttime);
      if (isBeforeStart) return { kind: 'time', message: 'The end time is before the start time' };

      // Accept a stored end that's in the future. It may have been saved on a device with a different clock.
      const isStoredEnd = !stateOf(enddate).dirty() && !stateOf(endtime).dirty();
      if (isStoredEnd) return undefined;
      const now = formatDateTime(this.getVehicleTime(valueOf(plateNo)));
      const isInFuture = `${valueOf(enddate)} ${endTime()}` > now;
      return isInFuture ? { kind: 'time', message: 'This time is in the future' } : undefined;
    });
  }

  private getVehicleTime(plateNo: string) {
    // `untracked` keeps the form from being revalidated every time the live fleet changes.
    const vehicle = untracked(() => this.liveFleet.findByPlate(plateNo));
    return this.liveFleet.getVehicleTime(vehicle?.vin);
  }
}

/** Blank form values. `startdisttravel` and `enddisttravel` are odometer readings. */
const emptyFields = {
  plateNo: '',
  tripname: '',
  startlocation: '',
  startdate: '',
  starttime: '',
  startdisttravel: '',
  endlocation: '',
  enddate: '',
  endtime: '',
  enddisttravel: '',
};

type TripFields = SchemaPathTree<typeof emptyFields>;

/**
 * Whether to fill in the trip's end odometer. Some servers send 0 if there's no reading, so we only trust a 0 if the
 * trip has ended and also started at 0.
 */
function hasEndOdometer({ startodometer, enddate, endodometer }: Trip) {
  const hasEnded = splitDateTime(enddate)[0] !== '';
  return Number(endodometer) !== 0 || (hasEnded && Number(startodometer) === 0);
}

/**
 * Requires both the end date and the end time as soon as the user enters either of them or the end odometer. A trip
 * with just an end odometer would stay open.
 */
function requireCompleteEnd({ enddate, endtime, enddisttravel: endOdometer }: TripFields) {
  const endFields = [enddate, endtime, endOdometer];
  const isRequired = ({ valueOf, stateOf }: FieldContext<string>) => {
    const hasEnded = endFields.some(field => valueOf(field));
    // Stored trips may lack an end time. Users can still save them, as long as they don't edit the end.
    const mayKeepStoredGaps = !endFields.some(field => stateOf(field).dirty());
    return hasEnded && !mayKeepStoredGaps;
  };
  required(enddate, { when: isRequired });
  required(endtime, { when: isRequired });
}

/** Neither reading can be negative, and the end odometer can't be less than the start odometer. */
function addOdometerRules({ startdisttravel: startOdometer, enddisttravel: endOdometer }: TripFields) {
  mustBeOdometer(startOdometer);
  mustBeOdometer(endOdometer);
  validate(endOdometer, ({ value: endText, valueOf }) => {
    if (!endText()) return undefined;
    const startReading = Number(toNumberText(valueOf(startOdometer)));
    const endReading = Number(toNumberText(endText()));
    const isLess = endReading < startReading;
    return isLess ? { kind: 'odometer', message: 'This is less than the start odometer' } : undefined;
  });
}
