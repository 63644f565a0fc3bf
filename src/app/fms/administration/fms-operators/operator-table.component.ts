import { Component } from '@angular/core';
import { pdfFile, excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { operatorsResource, operatorColumns, createOperatorTable } from '@app/components/operatorform/operator-table';
import { OperatorFormComponent } from './operator-form.component';

/** Table of a haulier's drivers, who are called "Operators" on the screen. */
@Component({
  selector: 'app-operator-table',
  imports: [ListPage],
  template: `<app-list-page heading="Operators" [table]="table" />`,
})
export class OperatorTableComponent {
  protected readonly table = {
    ...createOperatorTable(operatorsResource(), OperatorFormComponent),
    exports: [excelFile('Operator Report', operatorColumns), pdfFile('Operator Report', operatorColumns)],
  };
}
