import { Component, input } from '@angular/core';
import { Editable } from '@app/blocks/record-form/record-form';
import { Entry } from '@app/components/books/entry';
import { AddIncomeComponent } from './add-income.component';
import { EntryFieldsComponent } from './entry-fields.component';
import { entryForm } from './entry-form';
import { income } from './entry-kind';

@Component({
  selector: 'app-income-form',
  imports: [EntryFieldsComponent],
  template: `<app-entry-fields [entryForm]="income" />`,
})
export class IncomeFormComponent {
  readonly value = input<Editable<Entry>>();

  protected readonly income = entryForm(income, this.value, AddIncomeComponent);
}
