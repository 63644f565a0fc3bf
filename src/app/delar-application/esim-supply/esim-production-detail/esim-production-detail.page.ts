/*
 * Shows a company's boxes and opens popups for viewing and adding them. Adding and removing end in
 * the same way: once the change has succeeded, `boxes` is loaded again, so the rows always come
 * from the server and are never edited here. The popup for viewing gets only the box number and
 * loads the devices itself.
 */
import { Component, inject } from '@angular/core';
import { ServerActions, removalOptions } from '@app/blocks/server-actions';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { listResource } from '@app/services/server-resource';
import { get, remove } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { ListedBox } from '../boxes';
import { EsimAddProductionComponent } from './esim-add-production.component';
import { EsimViewProductionComponent } from './esim-view-production.component';

/** Lists the boxes that devices are packed in, with buttons to add and remove boxes. */
@Component({
  selector: 'app-esim-production-detail',
  imports: [ListPage],
  template: `<app-list-page heading="eSIM boxes" [table]="table" />`,
})
export class EsimProductionDetailPage {
  private readonly serverActions = inject(ServerActions);
  private readonly popups = inject(Popups);
  private readonly companyId = inject(DealerSession).dealer.companyId;

  protected readonly boxes = listResource<ListedBox>(() =>
    get('/esim/getEsimProductionAll', { companyid: this.companyId }),
  );

  protected readonly table: Table<ListedBox> = {
    rows: this.boxes,
    key: 'serialno',
    columns: [
      { field: 'serialno', title: 'Box Number' },
      { field: 'qty', title: 'Quantity', kind: 'number' },
      { field: 'date', title: 'Date', kind: 'date' },
      { field: 'createdby', title: 'Created by' },
      {
        button: 'View Details',
        title: 'View Detail',
        // The key `value` has to match the name of the popup's input.
        onClick: ({ serialno }) => this.popups.open(EsimViewProductionComponent, { value: serialno }),
      },
      {
        button: 'Remove',
        title: 'Remove',
        isDestructive: true,
        confirmation: { header: ' Delete', message: 'Are you sure you want to remove?' },
        // The question to the user is part of this button's settings. `removeBox` doesn't ask by
        // itself, so any other caller would have to.
        onClick: box => this.removeBox(box),
      },
    ],
    actions: [{ label: 'Add box', icon: 'add-outline', primary: true, run: () => this.addBox() }],
    exports: [excelFile('Esim Production Details')],
  };

  private async addBox() {
    // Waits until the popup has closed. A falsy result means that no box was saved, and then the
    // list isn't requested again.
    const isSaved = await this.popups.open(EsimAddProductionComponent);
    if (isSaved) this.boxes.reload();
  }

  private async removeBox({ serialno }: ListedBox) {
    // The list calls the box number `serialno`, but this request expects it as `boxno`.
    const request = remove('/esim/getEsimProductionRemove', { boxno: serialno });
    // Later keys win in an object literal, so `loader: false` holds whatever `removalOptions`
    // contains.
    const isRemoved = await this.serverActions.submit(request, {
      successResponse: 'Box Removed Successfully',
      ...removalOptions,
      loader: false,
    });
    if (isRemoved) this.boxes.reload();
  }
}
