import { Transaction } from '@app/components/books/entry';

/** Texts and paths that differ between expenses and incomes. */
export interface EntryKind {
  transaction: Transaction;
  /** Label for an entry's group, both in the form and in the table. */
  groupLabel: string;
  noun: string;
  exportName: string;
  listPath: string;
  deletePath: string;
  addedMessage: string;
  updatedMessage: string;
  groupSavedMessage: string;
  groupExistsMessage: string;
}

export const expense: EntryKind = {
  transaction: 'Expense',
  groupLabel: 'Expense',
  noun: 'expense',
  exportName: 'Expense Report',
  listPath: '/incomeexpense/getFmsExpenseAll',
  deletePath: '/incomeexpense/deleteExpense',
  addedMessage: 'Expense Details Added Succesfully',
  updatedMessage: 'Expense Details Updated Succesfully',
  groupSavedMessage: 'Expense Group Saved Successfully',
  groupExistsMessage: 'Expense Description Already Exists',
};

export const income: EntryKind = {
  transaction: 'Income',
  groupLabel: 'Income',
  noun: 'income',
  exportName: 'Income Report',
  listPath: '/incomeexpense/getFmsIncomeAll',
  deletePath: '/incomeexpense/deleteIncome',
  addedMessage: 'Income Details Added Succesfully',
  updatedMessage: 'Income Details Updated Succesfully',
  groupSavedMessage: 'Income Group Saved Successfully',
  groupExistsMessage: 'Income Description Already Exists',
};
