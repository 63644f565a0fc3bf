import { inject } from '@angular/core';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { serverUrl, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { authorOf, ownerOf } from '../shared/authorship';
import { EntryKind } from './entry-kind';

/** Creates the form for a new group of expenses or incomes. After saving, its popup returns the name of the group. */
export function entryGroupForm({ transaction, groupSaved, groupExists }: EntryKind) {
  const popup = inject<Popup<string>>(Popup);
  const session = inject(Session);
  return recordForm({
    defaults: () => ({ description: '' }),
    request: ({ description }) => {
      const user = session.user();
      const group = { userid: '', id: '', description, transaction, status: true };
      const record = { ...ownerOf(user), ...group, ...authorOf(user, false) };
      return post(serverUrl('fmsUrl', '/incomeexpensegroup/fmsSaveIncomeAndExpenseGroup'), record);
    },
    successResponse: { 'Income & Expense Group Saved Successfully': groupSaved },
    refusalMessages: {
      'Income & Expense Description Already Exists': groupExists,
      else: 'Please Contact Support Team',
    },
    howToCheck: 'Please check the groups to see whether it was added.',
    showMessageAs: 'toast',
    afterSaving: (_, { description }) => popup.close(description),
  });
}
