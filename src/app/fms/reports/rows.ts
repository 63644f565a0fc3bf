import type { BookedEntry } from '../shared/entry';
import type { Summary } from '../shared/summary';
import type { Trip } from '../shared/trip';

/** The trips under way in some days, each with all its entries. */
export interface TripReportRow extends Trip {
  income: string;
  expense: string;
}

/** The entries of some days. */
export interface EntryReport {
  entries: BookedEntry[];
  summary?: Summary;
}

/** A vehicle's part of a group: how much it was, in how many entries. */
export type GroupRow = [vin: string, cost: string, entries: number];

/** By group, then what each of them comes to, incomes with "+", and what is left. */
export type GroupReport = [
  details: Record<string, GroupRow[]>,
  totals: Record<string, string>,
  profit: Record<string, string>,
];

/** Some servers write the numbers as texts. */
export const countEntries = (rows: readonly (readonly unknown[])[]) =>
  rows.reduce((sum, [, , entries]) => sum + parseInt(String(entries), 10), 0);
