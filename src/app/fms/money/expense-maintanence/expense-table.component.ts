import { Component } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { expense } from '../entry-kind';
import { createEntryTable } from '../entry-table';
import { ExpenseFormComponent } from '../expense-form.component';

@Component({
  selector: 'app-expense-table',
  imports: [ListPage],
  template: `<app-list-page heading="Expenses" [table]="expenseTable" />`,
})
export class ExpenseTableComponent {
  protected readonly expenseTable = createEntryTable(expense, ExpenseFormComponent);
}
