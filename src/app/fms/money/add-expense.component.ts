import { Component } from '@angular/core';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { createEntryGroupForm } from './entry-group-form';
import { expense } from './entry-kind';

@Component({
  selector: 'app-add-expense',
  imports: [recordParts],
  template: `
    <app-record-form popup size="small" noun="expense group" [record]="groupForm">
      <app-input label="Description" [formField]="groupForm.entries.description" />
    </app-record-form>
  `,
})
export class AddExpenseComponent {
  protected readonly groupForm = createEntryGroupForm(expense);
}
