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
  createDeviceSearch,
  FoundDevice,
  foundDeviceColumns,
  removalQuestion,
  checkReplacementHint,
  createDeviceReturnAction,
} from '../found-devices';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { Replacement, replacementColumns } from '../../shared/cards/replacement';
import { AddDeviceComponent } from './add-device.component';
import { ReplaceComponent } from './replace.component';

/** The ICCIDs and IMEIs of a device and its replacement. */
export interface DeviceExchange {
  oldiccidno: string;
  oldimeino: string;
  newiccidno: string;
  newimeino: string;
}

/** Columns for the history of a single device. We leave out the last one, the replacement status. */
const historyColumns = replacementColumns.slice(0, -1);

/** Lists replaced devices. Users can also search for a device here to replace or remove it. */
@Component({
  selector: 'app-device-replace-details',
  imports: [IonButton, ListPage, SheetRowsComponent, SearchComponent],
  template: `
    <app-list-page heading="Device replacement" [table]="table()" [(current)]="current">
      <ng-container ngProjectAs="[search]">
        <app-search [resource]="devices" (cleared)="replacements.showFullList()">
          <ion-button class="tool" fill="outline" (click)="showHistoryOfDevice()">History</ion-button>
          @if (replacements.isSearchResult()) {
            <ion-button class="tool" fill="outline" (click)="showAllReplacements()">All replacements</ion-button>
          }
        </app-search>
        <app-sheet-rows [upload]="replacementUpload" />
      </ng-container>
    </app-list-page>
  `,
})
export class DeviceReplaceDetailsPage {
  private readonly popups = inject(Popups);
  private readonly sendDeviceReturn = createDeviceReturnAction();

  protected readonly replacementUpload = createConfirmedUpload<DeviceExchange>(
    { oldiccidno: 'required', oldimeino: 'required', newiccidno: 'required', newimeino: 'required' },
    exchanges => post('/esim/replacebulknewdevice', exchanges),
    checkReplacementHint,
  );

  protected readonly devices = createDeviceSearch();
  /** All replacements or, after a click on "History", only those of the device in the search field. */
  protected readonly replacements = searchResource<Replacement>({
    request: () => get('/esim/getdevicereplaced', { imei: this.devices.entries.imeino }),
    fullListRequest: () => get('/esim/getAllDeviceReplaced'),
  });

  private readonly addDeviceAction = {
    label: 'Add device',
    icon: 'add-outline',
    run: () => this.popups.open(AddDeviceComponent),
  };
  private readonly exports = [excelFile('Device Replace Details')];

  private readonly replacementTable = genericTable<Replacement>({
    rows: this.replacements,
    emptyMessage: 'No replacements',
    columns: () => (this.replacements.isSearchResult() ? historyColumns : replacementColumns),
    actions: [this.addDeviceAction],
    exports: this.exports,
  });
  private readonly deviceTable = genericTable<FoundDevice>({
    rows: this.devices,
    key: 'imeino',
    emptyMessage: 'No device found',
    columns: foundDeviceColumns,
    actions: [
      this.addDeviceAction,
      { label: 'Replace', primary: true, cancelIfRowsChanged: true, onRow: device => this.replaceDevice(device) },
      {
        label: 'Remove',
        isDestructive: true,
        cancelIfRowsChanged: true,
        confirmation: removalQuestion,
        onRow: device => this.returnDevice(device),
      },
    ],
    exports: this.exports,
  });
  protected readonly table = computed(() => {
    const { loaded, loading, failed } = this.devices;
    const hasSearchedDevices = loaded() || loading() || failed();
    return hasSearchedDevices ? this.deviceTable : this.replacementTable;
  });
  /** The selected row. Switching between the tables deselects it. */
  protected readonly current = linkedSignal<object, object | undefined>({
    source: this.table,
    computation: () => undefined,
  });

  protected showHistoryOfDevice() {
    this.hideFoundDevices();
    this.replacements.search();
  }

  protected showAllReplacements() {
    this.hideFoundDevices();
    this.replacements.showFullList();
  }

  /** Clears the device search results, so that the page shows the replacements again. */
  private hideFoundDevices() {
    this.devices.showFullList();
  }

  private async replaceDevice(device: FoundDevice) {
    const successText = await this.popups.open(ReplaceComponent, { value: device });
    if (successText) this.showAllReplacements();
  }

  private async returnDevice(device: FoundDevice) {
    if (await this.sendDeviceReturn(device)) this.showAllReplacements();
  }
}
