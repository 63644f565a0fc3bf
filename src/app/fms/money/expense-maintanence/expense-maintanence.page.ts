import { Component } from '@angular/core';
import { ExpenseTableComponent } from './expense-table.component';

@Component({
  selector: 'app-expense-maintanence',
  imports: [ExpenseTableComponent],
  template: `<app-expense-table />`,
})
export class ExpenseMaintanencePage {}
