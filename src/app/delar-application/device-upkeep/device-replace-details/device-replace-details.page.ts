import { Component, computed, inject, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { genericTable } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { get, post } from '@app/services/server/request';
import {
  createConfirmedUpload,
  findDevices,
  FoundDevice,
  foundDeviceColumns,
  removalQuestion,
  replacementUnsure,
  createDeviceReturnAction,
} from '../found-devices';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { Replacement, replacementColumns } from '../../shared/cards/replacement';
import { AddDeviceComponent } from './add-device.component';
import { ReplaceComponent } from './replace.component';

/** The ICCIDs and IMEIs of a device and its replacement. */
export interface Exchange {
  oldiccidno: string;
  oldimeino: string;
  newiccidno: string;
  newimeino: string;
}

/** Lists replaced devices, and replaces more. */
@Component({
  selector: 'app-device-replace-details',
  imports: [IonButton, ListPage, SheetRowsComponent, SearchComponent],
  template: `
    <app-list-page heading="Device replacement" [table]="table()" [(current)]="current">
      <ng-container ngProjectAs="[search]">
        <app-search [resource]="found" (cleared)="replacements.showFullList()">
          <ion-button class="tool" fill="outline" (click)="showHistory()">History</ion-button>
          @if (replacements.isSearchResult()) {
            <ion-button class="tool" fill="outline" (click)="showAll()">All replacements</ion-button>
          }
        </app-search>
        <app-sheet-rows [upload]="list" />
      </ng-container>
    </app-list-page>
  `,
})
export class DeviceReplaceDetailsPage {
  private readonly popups = inject(Popups);
  private readonly remove = createDeviceReturnAction();

  protected readonly list = createConfirmedUpload<Exchange>(
    { oldiccidno: 'required', oldimeino: 'required', newiccidno: 'required', newimeino: 'required' },
    rows => post('/esim/replacebulknewdevice', rows),
    replacementUnsure,
  );

  private readonly exports = [excelFile('Device Replace Details')];
  private readonly addition = {
    label: 'Add device',
    icon: 'add-outline',
    run: () => this.popups.open(AddDeviceComponent),
  };

  protected readonly found = findDevices();
  /** All replacements, or those of the entered device. */
  protected readonly replacements = searchResource<Replacement>({
    request: () => get('/esim/getdevicereplaced', { imei: this.found.entries.imeino }),
    fullListRequest: () => get('/esim/getAllDeviceReplaced'),
  });

  private readonly replacementTable = genericTable<Replacement>({
    rows: this.replacements,
    emptyMessage: 'No replacements',
    columns: () => (this.replacements.isSearchResult() ? replacementColumns.slice(0, -1) : replacementColumns),
    actions: [this.addition],
    exports: this.exports,
  });
  private readonly deviceTable = genericTable<FoundDevice>({
    rows: this.found,
    key: 'imeino',
    emptyMessage: 'No device found',
    columns: foundDeviceColumns,
    actions: [
      this.addition,
      { label: 'Replace', primary: true, requiresUnchangedRows: true, onRow: device => this.replace(device) },
      {
        label: 'Remove',
        isDestructive: true,
        requiresUnchangedRows: true,
        confirmation: removalQuestion,
        onRow: device => this.takeBack(device),
      },
    ],
    exports: this.exports,
  });
  protected readonly table = computed(() => {
    const { loaded, loading, failed } = this.found;
    return loaded() || loading() || failed() ? this.deviceTable : this.replacementTable;
  });
  protected readonly current = linkedSignal<object, object | undefined>({
    source: this.table,
    computation: () => undefined,
  });

  protected showHistory() {
    this.found.showFullList();
    this.replacements.search();
  }

  protected showAll() {
    this.found.showFullList();
    this.replacements.showFullList();
  }

  private async replace(value: FoundDevice) {
    if (await this.popups.open(ReplaceComponent, { value })) this.showAll();
  }

  private async takeBack(device: FoundDevice) {
    if (await this.remove(device)) this.showAll();
  }
}
