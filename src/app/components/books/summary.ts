/** Totals of all expenses and incomes in a period. */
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
