import { Transaction } from '@app/components/books/entry';

/** Texts and paths that differ between expenses and incomes. */
export interface EntryKind {
  transaction: Transaction;
  noun: string;
  file: string;
  entries: string;
  remove: string;
  added: string;
  updated: string;
  groupSaved: string;
  groupExists: string;
}

export const expense: EntryKind = {
  transaction: 'Expense',
  noun: 'expense',
  file: 'Expense Report',
  entries: '/incomeexpense/getFmsExpenseAll',
  remove: '/incomeexpense/deleteExpense',
  added: 'Expense Details Added Succesfully',
  updated: 'Expense Details Updated Succesfully',
  groupSaved: 'Expense Group Saved Successfully',
  groupExists: 'Expense Description Already Exists',
};

export const income: EntryKind = {
  transaction: 'Income',
  noun: 'income',
  file: 'Income Report',
  entries: '/incomeexpense/getFmsIncomeAll',
  remove: '/incomeexpense/deleteIncome',
  added: 'Income Details Added Succesfully',
  updated: 'Income Details Updated Succesfully',
  groupSaved: 'Income Group Saved Successfully',
  groupExists: 'Income Description Already Exists',
};
