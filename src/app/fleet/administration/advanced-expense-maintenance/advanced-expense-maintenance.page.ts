import { Component } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';

interface Expense {
  name: string;
  value: string;
}

/** Holds the place of the expenses, which nobody records yet. */
@Component({
  selector: 'app-advanced-expense-maintenance',
  imports: [ListPage],
  template: `<app-list-page heading="Expenses" [rows]="expenses" [columns]="columns" />`,
})
export class AdvancedExpenseMaintenancePage {
  protected readonly expenses: Expense[] = Array.from({ length: 3 }, () => ({ name: 'test', value: '' }));
  protected readonly columns: FieldColumn<Expense>[] = [
    { field: 'name', title: 'Name' },
    { field: 'value', title: 'Value' },
  ];
}
