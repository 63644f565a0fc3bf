import { Component, input } from '@angular/core';
import { Editable } from '@app/blocks/record-form/record-form';
import { Entry } from '@app/components/books/entry';
import { AddExpenseComponent } from './add-expense.component';
import { EntryFieldsComponent } from './entry-fields.component';
import { entryForm } from './entry-form';
import { expense } from './entry-kind';

@Component({
  selector: 'app-expense-form',
  imports: [EntryFieldsComponent],
  template: `<app-entry-fields [entryForm]="expense" />`,
})
export class ExpenseFormComponent {
  readonly value = input<Editable<Entry>>();

  protected readonly expense = entryForm(expense, this.value, AddExpenseComponent);
}
