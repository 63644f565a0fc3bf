export type Transaction = 'Expense' | 'Income';

/** An amount that a vehicle has cost or earned on one of its trips, as the lists bring it. */
export interface Entry {
  id: string;
  /** What people call the vehicle: its plate. */
  vin: string;
  tripname: string;
  /** Its group. */
  incomeandexpense: string;
  cost: string;
  /** "yyyy-MM-dd HH:mm:ss" */
  transactiondt: string;
  description: string;
}

/** An entry among others that are not all of its kind. */
export interface BookedEntry extends Entry {
  transaction: Transaction;
}

/** What a company calls a part of its expenses or incomes. */
export interface EntryGroup {
  description: string;
  transaction: Transaction;
}
