/** Expense and income totals for a period, with the resulting profit or loss. */
export interface EntrySummary {
  TotalExpense: number;
  TotalExpenseCount: number;
  TotalIncome: number;
  TotalIncomeCount: number;
  /** "Profit" or "Loss" */
  List: string;
  /** Amount of the profit or loss. */
  value: string;
}
