/** What all incomes and expenses of some days come to. */
export interface Summary {
  TotalExpense: number;
  TotalExpenseCount: number;
  TotalIncome: number;
  TotalIncomeCount: number;
  /** "Profit" or "Loss" */
  List: string;
  /** How much of it. */
  value: string;
}
