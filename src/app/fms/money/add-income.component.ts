import { Component } from '@angular/core';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { entryGroupForm } from './entry-group-form';
import { income } from './entry-kind';

@Component({
  selector: 'app-add-income',
  imports: [recordParts],
  template: `
    <app-record-form popup size="small" noun="income group" [record]="group">
      <app-input label="Description" [formField]="group.entries.description" />
    </app-record-form>
  `,
})
export class AddIncomeComponent {
  protected readonly group = entryGroupForm(income);
}
