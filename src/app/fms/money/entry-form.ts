import { computed, inject, Type } from '@angular/core';
import { Popups } from '@app/blocks/popup/popups';
import { upToToday } from '@app/blocks/form/days';
import { Marked, marked, recordForm } from '@app/blocks/record-form/record-form';
import { Entry } from '@app/components/books/entry';
import { momentText } from '@app/services/dates';
import { latest } from '@app/services/latest';
import { onServer, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { authorOf, ownerOf } from '../shared/authorship';
import { FleetLists } from '../shared/fleet-lists';
import { removalOf } from '../shared/removal';
import { splitMoment } from '../shared/split-moment';
import { companyCurrency } from './company-currency';
import { EntryKind } from './entry-kind';

export type EntryForm = ReturnType<typeof entryForm>;

/** An expense or income that is added or edited, with all that its fields choose from. */
export function entryForm(kind: EntryKind, value: () => Marked<Entry> | undefined, groupForm: Type<unknown>) {
  const lists = inject(FleetLists);
  const popups = inject(Popups);
  const session = inject(Session);
  const currency = companyCurrency();

  const fresh = () => {
    const [fromDate, fromtime] = splitMoment(momentText(new Date()));
    return { vin: '', tripname: '', incomeandexpense: '', cost: '', fromDate, fromtime, description: '' };
  };
  const entry = recordForm({
    opened: () => marked(value()),
    fresh,
    taken: ({ transactiondt }) => {
      const [fromDate, fromtime] = splitMoment(transactiondt);
      return { fromDate, fromtime };
    },
    numbers: ['cost'],
    keepsGaps: true,
    rules: entry => upToToday(entry.fromDate),
    needs: currency,
    missing: () => !currency.value().currencycode && 'Please Enter the Currency Setting',
    request: ({ fromDate, fromtime, vin, tripname, incomeandexpense, cost, description }, edited) => {
      const user = session.user();
      const { submit: _, ...listed } = edited ?? {};
      return post(onServer('fmsUrl', '/incomeexpense/FmsSaveIncomeAndExpense'), {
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
    accepted: { 'Income & Expense Saved Successfully': kind.added },
    forEdited: { accepted: { 'Income & Expense Update Successfully': kind.updated } },
    refused: 'Please Contact Support Team',
    by: 'toast',
    removal: removalOf(kind),
  });

  const groupNames = latest(() => lists.groups(kind.transaction), []);
  const trips = latest(() => {
    const vin = entry.entries.vin().value();
    return vin ? lists.trips(vin) : undefined;
  }, []);

  return {
    ...entry,
    noun: kind.noun,
    groupLabel: kind.transaction,
    currency: computed(() => currency.value().currencycode),
    hasNoCurrency: computed(() => currency.known() && !currency.value().currencycode),
    vehicles: latest(() => lists.vehicles(session.user().userId), []),
    trips,
    hasNoTrip: computed(() => trips.known() && !trips.value().length),
    groupNames,
    async addGroup() {
      const name = await popups.open(groupForm);
      groupNames.reload();
      if (name) entry.entries.incomeandexpense().value.set(name);
    },
    /** The vehicle of an entry that is being edited stays. */
    empty() {
      const nothing = Object.fromEntries(Object.keys(fresh()).map(name => [name, ''])) as ReturnType<typeof fresh>;
      entry.entries().reset({ ...nothing, vin: entry.edited()?.vin ?? '' });
    },
  };
}
