import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { get, serverUrl } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { InventoryItem } from '../inventory-item';

@Component({
  selector: 'app-inventory-table',
  imports: [ListPage],
  template: `<app-list-page heading="Inventory" [table]="inventoryTable"
    ><ng-content ngProjectAs="[search]"
  /></app-list-page>`,
})
export class InventoryTableComponent {
  private readonly session = inject(Session);

  readonly items = listResource<InventoryItem>(() =>
    get(serverUrl('fmsUrl', '/inventorymaster/getFmsInventoryMasterAll'), { companyid: this.session.user().companyId }),
  );

  protected readonly inventoryTable: Table<InventoryItem> = {
    rows: this.items,
    emptyMessage: 'Nothing in stock',
    emptyCells: { text: '---', alsoEmpty: [',', 'undefined', 0] },
    columns: [
      { field: 'itemno', title: 'Item No' },
      { field: 'description', title: 'Description' },
      { field: 'partno', title: 'Part No' },
      { field: 'type', title: 'Type' },
      { field: 'documentno', title: 'Document No' },
      { field: 'locationcode', title: 'Location' },
      { field: 'actualamount', title: 'Actual Amount', kind: 'amount' },
      { field: 'expectedamount', title: 'Expected Amount', kind: 'amount' },
      { field: 'quantity', title: 'Quantity', kind: 'number' },
      { field: 'facode', title: 'Facode' },
      { field: 'entrytype', title: 'Entry Type' },
      { field: 'companystructure', title: 'Company Structure' },
      { field: 'assettype', title: 'Assettype' },
      { field: 'assetdescrption', title: 'Asset Description' },
      { field: 'remarks', title: 'Remarks' },
      { field: 'fgtype', title: 'Fgtype' },
      { field: 'entryno', title: 'Entry No' },
      { field: 'month', title: 'Month' },
    ],
    card: { headingField: 'itemno' },
  };
}
