import { Component } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { income } from '../entry-kind';
import { createEntryTable } from '../entry-table';
import { IncomeFormComponent } from '../income-form.component';

@Component({
  selector: 'app-income-table',
  imports: [ListPage],
  template: `<app-list-page heading="Incomes" [table]="incomeTable" />`,
})
export class IncomeTableComponent {
  protected readonly incomeTable = createEntryTable(income, IncomeFormComponent);
}
