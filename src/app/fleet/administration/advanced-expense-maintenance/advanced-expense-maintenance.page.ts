import { Component } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';

interface Expense {
  name: string;
  value: string;
}

/** Placeholder for a planned page about expenses. The rows are just sample data. */
@Component({
  selector: 'app-advanced-expense-maintenance',
  imports: [ListPage],
  template: `<app-list-page heading="Expenses" [table]="expenses" />`,
})
export class AdvancedExpenseMaintenancePage {
  protected readonly expenses: Table<Expense> = {
    rows: Array.from({ length: 3 }, () => ({ name: 'test', value: '' })),
    columns: [
      { field: 'name', title: 'Name' },
      { field: 'value', title: 'Value' },
    ],
  };
}
