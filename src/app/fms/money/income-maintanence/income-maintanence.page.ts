import { Component } from '@angular/core';
import { IncomeTableComponent } from './income-table.component';

@Component({
  selector: 'app-income-maintanence',
  imports: [IncomeTableComponent],
  template: `<app-income-table />`,
})
export class IncomeMaintanencePage {}
