import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { AccountMappingComponent } from './account-mapping.component';
import { loneComma } from '../../shared/lone-comma';

/** A SIM card and the provider account that it's billed to. */
export interface MappedSim {
  provider: string;
  accountno: string;
  iccidno: string;
  simno: string;
  imeino: string;
  createdby: string;
}

/** Lists SIM cards and the provider accounts that they're billed to. */
@Component({
  selector: 'app-esim-accounts-mapping',
  imports: [ListPage],
  template: `<app-list-page heading="SIM accounts" [table]="table" />`,
})
export class EsimAccountsMappingPage {
  private readonly popups = inject(Popups);

  private readonly sims = listResource<MappedSim>(() => get('/esim/getAllEsimAccountMapping'));

  protected readonly table: Table<MappedSim> = {
    rows: this.sims,
    emptyMessage: 'No SIM has an account yet',
    emptyCells: { text: '--', alsoEmpty: [0, loneComma] },
    columns: [
      { field: 'provider', title: 'Sim Provider' },
      { field: 'accountno', title: 'Account No' },
      { field: 'iccidno', title: 'ICCID No' },
      { field: 'simno', title: 'SIM No', rowHeader: true },
      { field: 'imeino', title: 'IMEI No' },
      { field: 'createdby', title: 'Created by' },
    ],
    actions: [{ label: 'Map SIMs', icon: 'add-outline', primary: true, run: () => void this.mapSims() }],
  };

  private async mapSims() {
    if (await this.popups.open(AccountMappingComponent)) this.sims.reload();
  }
}
