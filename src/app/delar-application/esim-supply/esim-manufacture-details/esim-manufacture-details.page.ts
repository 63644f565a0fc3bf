/*
 * Connects one list request to a table, and adds a form for importing cards. The request is the
 * same as on the page for cards with three profiles, but here the rows go straight from the
 * resource to the table, without a step that keeps earlier cards when a reload comes back empty.
 */
import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { EsimDevice } from '../../shared/cards/esim-device';
import { profileColumns } from '../../shared/cards/profile-columns';
import { SimSetFormComponent } from '../sim-set-form.component';
import { createSimSetForm, emptyCardCells } from '../sim-sets';

/** Lists the purchased SIM cards, and imports new cards with two profiles from a spreadsheet. */
@Component({
  selector: 'app-esim-manufacture-details',
  imports: [ListPage, SimSetFormComponent],
  template: `
    <app-list-page heading="eSIM 2-profile cards" [table]="table">
      <app-sim-set-form ngProjectAs="app-record-form" [simSetForm]="simSetForm" />
    </app-list-page>
  `,
})
export class EsimManufactureDetailsPage {
  private readonly companyId = inject(DealerSession).dealer.companyId;

  /**
   * The request doesn't filter by number of profiles. If the server returns a card with three
   * profiles, it is listed here too, but without columns for the third.
   */
  protected readonly cards = listResource<EsimDevice>(() =>
    get('/esim/getEsimPurchaseAll', { companyid: this.companyId }),
  );

  /**
   * Keep the profile count in step with the table's columns, which stop at `profileColumns`.
   */
  protected readonly simSetForm = createSimSetForm({
    profileCount: 2,
    template: { url: 'assets/sensorise/EsimManufacturer.xlsx', name: 'EsimManufacturer.xlsx' },
    loader: false,
  });

  protected readonly table: Table<EsimDevice> = {
    rows: this.cards,
    key: 'iccidno1',
    emptyCells: emptyCardCells,
    columns: [
      { field: 'serviceprovider', title: 'Service Provider' },
      { field: 'orderno', title: 'Invoice No' },
      ...profileColumns,
      { field: 'createdby', title: 'Created by' },
    ],
  };
}
