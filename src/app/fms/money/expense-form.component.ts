import { Component, input } from '@angular/core';
import { Editable } from '@app/blocks/record-form/record-form';
import { Entry } from '@app/components/books/entry';
import { AddExpenseComponent } from './add-expense.component';
import { EntryFieldsComponent } from './entry-fields.component';
import { createEntryForm } from './entry-form';
import { expense } from './entry-kind';

@Component({
  selector: 'app-expense-form',
  imports: [EntryFieldsComponent],
  template: `<app-entry-fields [entryForm]="expenseForm" />`,
})
export class ExpenseFormComponent {
  readonly value = input<Editable<Entry>>();

  protected readonly expenseForm = createEntryForm(expense, this.value, AddExpenseComponent);
}
