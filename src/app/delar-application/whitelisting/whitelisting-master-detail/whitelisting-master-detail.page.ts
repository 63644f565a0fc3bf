import { Component, computed, inject, signal } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Popups } from '@app/blocks/popup/popups';
import { serverResource, listResource } from '@app/services/server-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { AddDealerDetailsComponent } from './add-dealer-details.component';
import { adminNumbers, destinations, WhitelistingGroup } from './master-record';

const defaultProvider = 'Sensorise';

/** Lists the dealers' whitelisting groups for each SIM provider, and lets users add or edit them. */
@Component({
  selector: 'app-whitelisting-master-detail',
  imports: [ListPage, ModeSwitchComponent],
  template: `
    <app-list-page heading="Whitelisting master" [table]="table">
      <app-mode-switch search tabs label="Provider" [modes]="providers()" [(mode)]="provider" />
    </app-list-page>
  `,
})
export class WhitelistingMasterDetailPage {
  private readonly dealerLists = inject(DealerLists);
  private readonly popups = inject(Popups);

  private readonly otherProviders = serverResource(() => this.dealerLists.loadSimProviders(), []);
  protected readonly providers = computed(() => [...new Set([defaultProvider, ...this.otherProviders.value()])]);
  protected readonly provider = signal(defaultProvider);

  private readonly groups = listResource<WhitelistingGroup>(() =>
    get(serverPaths.whitelistingMaster, { serviceprovider: this.provider() }),
  );

  protected readonly table: Table<WhitelistingGroup> = {
    rows: this.groups,
    key: 'id',
    deselectOnReload: true,
    emptyMessage: 'No groups',
    emptyCells: { text: '--' },
    columns: [
      { field: 'Group ID', title: 'Group ID' },
      { field: 'dealer', title: 'Dealer' },
      ...[...destinations, ...adminNumbers].map(field => ({ field, title: field })),
    ],
    actions: [
      { label: 'Add', icon: 'add-outline', primary: true, run: () => void this.openForm() },
      {
        label: 'Edit',
        icon: 'create-outline',
        refreshRowsFirst: true,
        noRowMessage: 'Please select a row to Edit',
        onRow: group => void this.openForm(group),
      },
    ],
  };

  private async openForm(editedGroup?: WhitelistingGroup) {
    await this.popups.open(AddDealerDetailsComponent, { param: this.provider(), value2: editedGroup });
    this.groups.reload();
  }
}
