import { Component } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { income } from '../entry-kind';
import { entryRegister } from '../entry-register';
import { IncomeFormComponent } from '../income-form.component';

@Component({
  selector: 'app-income-table',
  imports: [ListPage],
  template: `<app-list-page heading="Incomes" [table]="income" />`,
})
export class IncomeTableComponent {
  protected readonly income = entryRegister(income, IncomeFormComponent);
}
