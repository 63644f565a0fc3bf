import { computed, inject, Type } from '@angular/core';
import { Popups } from '@app/blocks/popup/popups';
import { upToToday } from '@app/blocks/form/days';
import { Editable, ifExisting, recordForm } from '@app/blocks/record-form/record-form';
import { Entry } from '@app/components/books/entry';
import { formatDateTime } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { serverUrl, post } from '@app/services/server/request';
import { Session, type User } from '@app/services/session/session';
import { FleetLists } from '../shared/fleet-lists';
import { buildAuthorFields, buildOwnerFields } from '../shared/record-fields';
import { createRecordRemoval } from '../shared/record-removal';
import { splitDateTime } from '../shared/split-date-time';
import { companyCurrencyResource } from './company-currency';
import { EntryKind } from './entry-kind';

export type EntryForm = ReturnType<typeof createEntryForm>;

/** The form's fields. `incomeandexpense` is the entry's group, and `fromDate` and `fromtime` are its date and time. */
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
 * Creates the form for an expense or income, and loads the options for its fields. `entry` returns the entry that was
 * passed to the popup, if any. `groupPopup` is the component for adding a group.
 */
export function createEntryForm(
  entryKind: EntryKind,
  entry: () => Editable<Entry> | undefined,
  groupPopup: Type<unknown>,
) {
  const { transaction, groupLabel, noun, addedMessage, updatedMessage } = entryKind;
  const fleetLists = inject(FleetLists);
  const popups = inject(Popups);
  const session = inject(Session);
  const currency = companyCurrencyResource();

  const form = recordForm({
    editedRecord: () => ifExisting(entry()),
    defaults: () => {
      const [today, currentTime] = splitDateTime(formatDateTime(new Date()));
      return { ...emptyFields, fromDate: today, fromtime: currentTime };
    },
    fromRecord: ({ transactiondt }) => {
      const [date, time] = splitDateTime(transactiondt);
      return { fromDate: date, fromtime: time };
    },
    numberFields: ['cost'],
    allowMissingStoredValues: true,
    rules: fields => upToToday(fields.fromDate),
    waitFor: currency,
    validate: () => (currency.value().currencycode ? undefined : 'Please Enter the Currency Setting'),
    request: (fields, editedEntry) => buildSaveRequest(fields, session.user(), editedEntry),
    // Leave the time out of the key. The form starts with the current time, so if the user closes it after a lost
    // response and enters everything again, only the time differs.
    dedupeKey: ({ fromtime: _, ...otherFields }) => otherFields,
    successResponse: { 'Income & Expense Saved Successfully': addedMessage },
    optionsWhenEditing: { successResponse: { 'Income & Expense Update Successfully': updatedMessage } },
    refusalMessages: 'Please Contact Support Team',
    showMessageAs: 'toast',
    removal: createRecordRemoval(entryKind),
  });
  const fields = form.entries;

  const groupNames = serverResource(() => fleetLists.loadGroupNames(transaction), []);
  const tripNames = serverResource(() => {
    const plateNo = fields.vin().value();
    return plateNo ? fleetLists.loadTripNames(plateNo) : undefined;
  }, []);

  return {
    ...form,
    noun,
    groupLabel,
    currencyCode: computed(() => currency.value().currencycode),
    hasNoCurrency: computed(() => currency.loaded() && !currency.value().currencycode),
    plateNumbers: serverResource(() => fleetLists.loadPlateNumbers(session.user().userId), []),
    tripNames,
    hasNoTrips: computed(() => tripNames.loaded() && !tripNames.value().length),
    groupNames,
    async addGroup() {
      const newGroupName = await popups.open(groupPopup);
      groupNames.reload();
      if (newGroupName) fields.incomeandexpense().value.set(newGroupName);
    },
    /** Clears the form. If an existing entry is being edited, the vehicle goes back to the saved one. */
    clearFields() {
      fields().reset({ ...emptyFields, vin: form.editedRecord()?.vin ?? '' });
    },
  };
}

function buildSaveRequest(fields: typeof emptyFields, user: User, editedEntry?: Editable<Entry>) {
  // Send back the stored fields that aren't in the form. Leave out `submit`, which isn't part of the entry and only
  // tells the popup to edit it.
  const { submit: _, ...storedFields } = editedEntry ?? {};
  const { fromDate: date, fromtime: time } = fields;
  const timeWithSeconds = time && `${time}:00`;
  return post(serverUrl('fmsUrl', '/incomeexpense/FmsSaveIncomeAndExpense'), {
    ...storedFields,
    ...buildOwnerFields(user),
    userid: '',
    id: editedEntry?.id ?? '',
    vin: fields.vin,
    tripname: fields.tripname,
    incomeandexpense: fields.incomeandexpense,
    cost: fields.cost,
    transactiondt: `${date} ${timeWithSeconds}`.trim(),
    description: fields.description,
    ...buildAuthorFields(user, editedEntry ? 'updated' : 'created'),
  });
}
