import { Component, input } from '@angular/core';
import { Editable } from '@app/blocks/record-form/record-form';
import { Entry } from '@app/components/books/entry';
import { AddIncomeComponent } from './add-income.component';
import { EntryFieldsComponent } from './entry-fields.component';
import { createEntryForm } from './entry-form';
import { income } from './entry-kind';

@Component({
  selector: 'app-income-form',
  imports: [EntryFieldsComponent],
  template: `<app-entry-fields [entryForm]="incomeForm" />`,
})
export class IncomeFormComponent {
  readonly value = input<Editable<Entry>>();

  protected readonly incomeForm = createEntryForm(income, this.value, AddIncomeComponent);
}
