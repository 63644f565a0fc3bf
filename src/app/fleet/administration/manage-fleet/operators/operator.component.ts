import { Component } from '@angular/core';
import { pdfFile, excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { operatorsResource, operatorColumns, createOperatorTable } from '@app/components/operatorform/operator-table';
import { OperatorformComponent } from '@app/components/operatorform/operatorform.component';

/** The company's drivers as a table, for desktops. */
@Component({
  selector: 'app-operator',
  imports: [ListPage],
  template: `<app-list-page heading="Operators" [table]="table" />`,
})
export class OperatorComponent {
  protected readonly table = {
    ...createOperatorTable(operatorsResource(), OperatorformComponent),
    exports: [excelFile('Operator', operatorColumns), pdfFile('Operator_List', operatorColumns)],
  };
}
