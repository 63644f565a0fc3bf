import { Component } from '@angular/core';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { createEntryGroupForm } from './entry-group-form';
import { income } from './entry-kind';

@Component({
  selector: 'app-add-income',
  imports: [recordParts],
  template: `
    <app-record-form popup size="small" noun="income group" [record]="groupForm">
      <app-input label="Description" [formField]="groupForm.entries.description" />
    </app-record-form>
  `,
})
export class AddIncomeComponent {
  protected readonly groupForm = createEntryGroupForm(income);
}
