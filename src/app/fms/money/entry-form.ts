import { computed, inject, Type } from '@angular/core';
import { Popups } from '@app/blocks/popup/popups';
import { upToToday } from '@app/blocks/form/days';
import { Editable, ifEditable, recordForm } from '@app/blocks/record-form/record-form';
import { Entry } from '@app/components/books/entry';
import { formatDateTime } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { serverUrl, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { FleetLists } from '../shared/fleet-lists';
import { buildAuthorFields, buildOwnerFields } from '../shared/record-fields';
import { createRecordRemoval } from '../shared/record-removal';
import { splitDateTime } from '../shared/split-date-time';
import { companyCurrencyResource } from './company-currency';
import { EntryKind } from './entry-kind';

export type EntryForm = ReturnType<typeof createEntryForm>;

const emptyFields = {
  vin: '',
  tripname: '',
  incomeandexpense: '',
  cost: '',
  fromDate: '',
  fromtime: '',
  description: '',
};

/**
 * Creates the form for an expense or income, with the choices for its fields. `value` returns the entry that the popup
 * edits, and `groupPopup` is the component that adds a group.
 */
export function createEntryForm(kind: EntryKind, value: () => Editable<Entry> | undefined, groupPopup: Type<unknown>) {
  const fleetLists = inject(FleetLists);
  const popups = inject(Popups);
  const session = inject(Session);
  const currency = companyCurrencyResource();

  const form = recordForm({
    record: () => ifEditable(value()),
    defaults: () => {
      const [fromDate, fromtime] = splitDateTime(formatDateTime(new Date()));
      return { ...emptyFields, fromDate, fromtime };
    },
    fromRecord: ({ transactiondt }) => {
      const [fromDate, fromtime] = splitDateTime(transactiondt);
      return { fromDate, fromtime };
    },
    numberFields: ['cost'],
    allowStoredGaps: true,
    rules: fields => upToToday(fields.fromDate),
    waitFor: currency,
    validate: () => !currency.value().currencycode && 'Please Enter the Currency Setting',
    request: ({ fromDate, fromtime, vin, tripname, incomeandexpense, cost, description }, editedEntry) => {
      const user = session.user();
      // Fields that the form lacks are sent back unchanged, except for `submit`, which only tells the popup to edit.
      const { submit: _, ...storedFields } = editedEntry ?? {};
      const timeWithSeconds = fromtime && `${fromtime}:00`;
      return post(serverUrl('fmsUrl', '/incomeexpense/FmsSaveIncomeAndExpense'), {
        ...storedFields,
        ...buildOwnerFields(user),
        userid: '',
        id: editedEntry?.id ?? '',
        vin,
        tripname,
        incomeandexpense,
        cost,
        transactiondt: `${fromDate} ${timeWithSeconds}`.trim(),
        description,
        ...buildAuthorFields(user, editedEntry ? 'updated' : 'created'),
      });
    },
    successResponse: { 'Income & Expense Saved Successfully': kind.addedMessage },
    whenEditing: { successResponse: { 'Income & Expense Update Successfully': kind.updatedMessage } },
    refusalMessages: 'Please Contact Support Team',
    showMessageAs: 'toast',
    removal: createRecordRemoval(kind),
  });
  const fields = form.entries;

  const groupNames = serverResource(() => fleetLists.loadGroupNames(kind.transaction), []);
  const tripNames = serverResource(() => {
    const plateNo = fields.vin().value();
    return plateNo ? fleetLists.trips(plateNo) : undefined;
  }, []);

  return {
    ...form,
    noun: kind.noun,
    groupLabel: kind.transaction,
    currencyCode: computed(() => currency.value().currencycode),
    hasNoCurrency: computed(() => currency.loaded() && !currency.value().currencycode),
    plateNumbers: serverResource(() => fleetLists.vehicles(session.user().userId), []),
    tripNames,
    hasNoTrips: computed(() => tripNames.loaded() && !tripNames.value().length),
    groupNames,
    async addGroup() {
      const newGroupName = await popups.open(groupPopup);
      groupNames.reload();
      if (newGroupName) fields.incomeandexpense().value.set(newGroupName);
    },
    /** Empties all fields. An entry that is being edited keeps its vehicle. */
    clearFields() {
      fields().reset({ ...emptyFields, vin: form.editedRecord()?.vin ?? '' });
    },
  };
}
