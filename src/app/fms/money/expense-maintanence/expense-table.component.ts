import { Component } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { expense } from '../entry-kind';
import { entryRegister } from '../entry-register';
import { ExpenseFormComponent } from '../expense-form.component';

@Component({
  selector: 'app-expense-table',
  imports: [ListPage],
  template: `<app-list-page heading="Expenses" [table]="expense" />`,
})
export class ExpenseTableComponent {
  protected readonly expense = entryRegister(expense, ExpenseFormComponent);
}
