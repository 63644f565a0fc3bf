export type Transaction = 'Expense' | 'Income';

/** A single expense or income, recorded for one of a vehicle's trips. */
export interface Entry {
  id: string;
  /** Plate number of the vehicle, in spite of the name. */
  vin: string;
  tripname: string;
  /** Name of the entry's group, such as tolls. */
  incomeandexpense: string;
  cost: string;
  /** "yyyy-MM-dd HH:mm:ss" */
  transactiondt: string;
  description: string;
}

/** An entry in a list that has both expenses and incomes. */
export interface EntryWithType extends Entry {
  transaction: Transaction;
}

/** A company's own category of expenses or incomes, such as tolls. */
export interface EntryGroup {
  description: string;
  transaction: Transaction;
}
