import { Component } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { listResource } from '@app/services/server-resource';
import { get, remove } from '@app/services/server/request';
import { deletionQuestion, emptyCells, buildExports, deselectOnReload } from '../../registers';
import { Gate } from '../gate';
import { GateAdditionalComponent } from '../gate-additional/gate-additional.component';

const columns: FieldColumn<Gate>[] = [
  { field: 'gateName', title: 'Gate Name', centred: true },
  { field: 'location', title: 'Location', centred: true },
  { field: 'description', title: 'Description', centred: true },
  { field: 'deviceimei', title: 'Device IMEI', centred: true },
];

@Component({
  selector: 'app-gate-table',
  imports: [ListPage],
  template: `<app-list-page heading="Gates" [table]="gateTable" />`,
})
export class GateTablePage {
  protected readonly gateTable = crudTable<Gate>({
    rows: listResource<Gate>(() => get('/gate/getGate')),
    columns,
    key: 'gateid',
    deselectOnReload,
    emptyCells,
    form: GateAdditionalComponent,
    removal: {
      confirmation: deletionQuestion,
      deletion: {
        request: ({ gateid }) => remove('/gate/deleteGate', { gateid }),
        successMessage: 'Deleted Successfully',
        verifyInList: { listRequest: () => get('/gate/getGate'), idField: 'gateid' },
      },
    },
    exports: buildExports({ title: 'Gate-details report', columns }),
  });
}
