import { computed, inject, Type } from '@angular/core';
import { Popups } from '@app/blocks/popup/popups';
import { upToToday } from '@app/blocks/form/days';
import { Editable, ifEditable, recordForm } from '@app/blocks/record-form/record-form';
import { Entry } from '@app/components/books/entry';
import { formatDateTime } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { serverUrl, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { authorOf, ownerOf } from '../shared/authorship';
import { FleetLists } from '../shared/fleet-lists';
import { removalOf } from '../shared/removal';
import { splitMoment } from '../shared/split-moment';
import { companyCurrency } from './company-currency';
import { EntryKind } from './entry-kind';

export type EntryForm = ReturnType<typeof entryForm>;

/** Creates the form for an expense or income, with the choices for its fields. */
export function entryForm(kind: EntryKind, value: () => Editable<Entry> | undefined, groupForm: Type<unknown>) {
  const lists = inject(FleetLists);
  const popups = inject(Popups);
  const session = inject(Session);
  const currency = companyCurrency();

  const defaults = () => {
    const [fromDate, fromtime] = splitMoment(formatDateTime(new Date()));
    return { vin: '', tripname: '', incomeandexpense: '', cost: '', fromDate, fromtime, description: '' };
  };
  const entry = recordForm({
    record: () => ifEditable(value()),
    defaults,
    fromRecord: ({ transactiondt }) => {
      const [fromDate, fromtime] = splitMoment(transactiondt);
      return { fromDate, fromtime };
    },
    numberFields: ['cost'],
    allowStoredGaps: true,
    rules: entry => upToToday(entry.fromDate),
    waitFor: currency,
    validate: () => !currency.value().currencycode && 'Please Enter the Currency Setting',
    request: ({ fromDate, fromtime, vin, tripname, incomeandexpense, cost, description }, edited) => {
      const user = session.user();
      const { submit: _, ...listed } = edited ?? {};
      return post(serverUrl('fmsUrl', '/incomeexpense/FmsSaveIncomeAndExpense'), {
        ...listed,
        ...ownerOf(user),
        userid: '',
        id: edited?.id ?? '',
        vin,
        tripname,
        incomeandexpense,
        cost,
        transactiondt: `${fromDate} ${fromtime && `${fromtime}:00`}`.trim(),
        description,
        ...authorOf(user, !!edited),
      });
    },
    successResponse: { 'Income & Expense Saved Successfully': kind.added },
    whenEditing: { successResponse: { 'Income & Expense Update Successfully': kind.updated } },
    refusalMessages: 'Please Contact Support Team',
    showMessageAs: 'toast',
    removal: removalOf(kind),
  });

  const groupNames = serverResource(() => lists.groups(kind.transaction), []);
  const trips = serverResource(() => {
    const vin = entry.entries.vin().value();
    return vin ? lists.trips(vin) : undefined;
  }, []);

  return {
    ...entry,
    noun: kind.noun,
    groupLabel: kind.transaction,
    currency: computed(() => currency.value().currencycode),
    hasNoCurrency: computed(() => currency.loaded() && !currency.value().currencycode),
    vehicles: serverResource(() => lists.vehicles(session.user().userId), []),
    trips,
    hasNoTrip: computed(() => trips.loaded() && !trips.value().length),
    groupNames,
    async addGroup() {
      const name = await popups.open(groupForm);
      groupNames.reload();
      if (name) entry.entries.incomeandexpense().value.set(name);
    },
    /** Clears all fields. An entry that is being edited keeps its vehicle. */
    empty() {
      const nothing = Object.fromEntries(Object.keys(defaults()).map(name => [name, ''])) as ReturnType<
        typeof defaults
      >;
      entry.entries().reset({ ...nothing, vin: entry.editedRecord()?.vin ?? '' });
    },
  };
}
