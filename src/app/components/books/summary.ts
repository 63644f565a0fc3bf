/** Totals of all expenses and incomes in a period. */
export interface Summary {
  TotalExpense: number;
  TotalExpenseCount: number;
  TotalIncome: number;
  TotalIncomeCount: number;
  /** "Profit" or "Loss" */
  List: string;
  /** Amount of the profit or loss. */
  value: string;
}
