import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { Popups } from '@app/blocks/popup/popups';
import { emptyReading } from '@app/components/fleet-form/vehicle-form-value';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { EditDetailComponent, type OdometerDetail } from './edit-detail/edit-detail.component';
import { loneComma } from '../../shared/lone-comma';

/** Lists the odometer readings of a company's vehicles and lets users correct them. */
@Component({
  selector: 'app-odo-meter-change-details',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="Odometer changes" [table]="table">
      <app-search search [resource]="odometers" />
    </app-list-page>
  `,
})
export class OdoMeterChangeDetailsPage {
  private readonly popups = inject(Popups);

  protected readonly odometers = searchResource<OdometerDetail, 'companyid'>({
    fields: { companyid: { label: 'Company id', kind: 'id', mayContainSpaces: () => true, required: true } },
    request: ({ companyid }) => get(serverPaths.odometerDetails, { companyid }),
  });

  protected readonly table: Table<OdometerDetail> = {
    rows: this.odometers,
    key: 'imeino',
    emptyCells: { text: '---', alsoEmpty: [loneComma, emptyReading] },
    prompt: 'Search for a company id to see the odometers of its vehicles.',
    columns: [
      { field: 'plateno', title: 'Plate No' },
      { field: 'imeino', title: 'IMEI No' },
      { field: 'odometer', title: 'Odometer (km)', kind: 'number' },
      { field: 'formerodometer', title: 'Before the change (km)', kind: 'number' },
      { field: 'changeddate', title: 'Changed Date', kind: 'date' },
      { field: 'changedby', title: 'Changed by' },
    ],
    actions: [
      {
        label: 'Edit',
        icon: 'create-outline',
        refreshRowsFirst: true,
        onRow: odometer => this.correctReading(odometer),
      },
    ],
  };

  private async correctReading(odometer: OdometerDetail) {
    const successText = await this.popups.open(EditDetailComponent, { value: odometer });
    if (successText) this.odometers.reload();
  }
}
