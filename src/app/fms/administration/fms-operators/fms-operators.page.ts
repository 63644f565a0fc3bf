import { Component } from '@angular/core';
import { OperatorTableComponent } from './operator-table.component';

@Component({
  selector: 'app-fms-operators',
  imports: [OperatorTableComponent],
  template: `<app-operator-table />`,
})
export class FmsOperatorsPage {}
