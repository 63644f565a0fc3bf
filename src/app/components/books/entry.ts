export type Transaction = 'Expense' | 'Income';

/** A single expense or income, recorded for one of a vehicle's trips. */
export interface Entry {
  id: string;
  /** Despite its name, this is the vehicle's plate number. */
  vin: string;
  tripname: string;
  /** Name of the entry's group, such as tolls. */
  incomeandexpense: string;
  cost: string;
  /** "yyyy-MM-dd HH:mm:ss" */
  transactiondt: string;
  description: string;
}

/** An entry in a list that mixes expenses and income. */
export interface EntryWithType extends Entry {
  transaction: Transaction;
}

/** A category of expenses or income that a company has defined, such as tolls. */
export interface EntryGroup {
  description: string;
  transaction: Transaction;
}
