import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listed } from '@app/services/latest';
import { get, onServer } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { InventoryItem } from '../inventory-item';

/** What a company has in stock. */
@Component({
  selector: 'app-inventory-table',
  imports: [ListPage],
  template: `<app-list-page heading="Inventory" [of]="inventory"><ng-content ngProjectAs="[search]" /></app-list-page>`,
})
export class InventoryTableComponent {
  private readonly session = inject(Session);

  readonly items = listed<InventoryItem>(() => {
    const companyid = this.session.user().companyId;
    return get(onServer('fmsUrl', '/inventorymaster/getFmsInventoryMasterAll'), { companyid });
  });

  protected readonly inventory: Table<InventoryItem> = {
    rows: this.items,
    none: 'Nothing in stock',
    empty: { text: '---', also: [',', 'undefined', 0] },
    columns: [
      { field: 'itemno', title: 'Item No', width: 150 },
      { field: 'description', title: 'Description', width: 150 },
      { field: 'partno', title: 'Part No', width: 150 },
      { field: 'type', title: 'Type', width: 150 },
      { field: 'documentno', title: 'Document No', width: 150 },
      { field: 'locationcode', title: 'Location', width: 150 },
      { field: 'actualamount', title: 'Actual Amount', width: 150, kind: 'amount' },
      { field: 'expectedamount', title: 'Expected Amount', width: 150, kind: 'amount' },
      { field: 'quantity', title: 'Quantity', width: 150, kind: 'number' },
      { field: 'facode', title: 'Facode', width: 150 },
      { field: 'entrytype', title: 'Entry Type', width: 150 },
      { field: 'companystructure', title: 'Company Structure', width: 150 },
      { field: 'assettype', title: 'Assettype', width: 150 },
      { field: 'assetdescrption', title: 'Asset Description', width: 150 },
      { field: 'remarks', title: 'Remarks', width: 250 },
      { field: 'fgtype', title: 'Fgtype', width: 150 },
      { field: 'entryno', title: 'Entry No', width: 150 },
      { field: 'month', title: 'Month', width: 150 },
    ],
    card: { heading: 'itemno' },
  };
}
