import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions } from '@app/blocks/server-actions';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { listResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { showAsReceived } from '../../shared/show-as-received';

export interface BlockedDevice {
  companyid: string;
  userid: string;
  imei: string;
  plateno: string;
  disabledby: string;
  disableddate: string;
}

const actions = ['Enable', 'Disable'] as const;
type Action = (typeof actions)[number];

/** Blocks and unblocks customers' devices, either one at a time or in bulk from a spreadsheet. */
@Component({
  selector: 'app-device-block',
  imports: [IonButton, ListPage, ModeSwitchComponent, SheetRowsComponent],
  template: `
    <app-list-page heading="Device block" [table]="table">
      <ng-container ngProjectAs="[search]">
        <form class="tool" (submit)="$event.preventDefault(); changeEnteredDevice()">
          <app-mode-switch label="Action for one device" [modes]="actions" [(mode)]="action" />
          <input
            #imeiField
            type="search"
            inputmode="numeric"
            placeholder="IMEI"
            aria-label="IMEI"
            [value]="imei()"
            (input)="imei.set(imeiField.value.trim())"
          />
          <ion-button class="tool" fill="outline" type="submit">{{ action() }} device</ion-button>
        </form>
        @if (deviceUpload.records().length) {
          <span>For the whole list</span>
          <app-mode-switch label="Action for the list" [modes]="actions" [(mode)]="listAction" />
        }
        <app-sheet-rows [upload]="deviceUpload" />
      </ng-container>
    </app-list-page>
  `,
})
export class DeviceBlockPage {
  private readonly serverActions = inject(ServerActions);
  private readonly userId = inject(DealerSession).dealer.userId;

  protected readonly actions = actions;
  protected readonly action = signal<Action>('Enable');
  protected readonly imei = signal('');
  protected readonly listAction = signal<Action>('Enable');

  protected readonly blockedDevices = listResource<BlockedDevice>(() => get('/site/getvehicleuserremoved'));

  protected readonly table: Table<BlockedDevice> = {
    rows: this.blockedDevices,
    emptyMessage: 'No device is disabled',
    emptyCells: { text: '0' },
    columns: [
      { field: 'companyid', title: 'Company Name' },
      { field: 'userid', title: 'User Id' },
      { field: 'imei', title: 'IMEI', rowHeader: true },
      { field: 'plateno', title: 'Plate No' },
      { field: 'disabledby', title: 'Disabled by' },
      { field: 'disableddate', title: 'Disabled Date', kind: 'date' },
    ],
    exports: [excelFile('Device Block Details')],
  };

  protected readonly deviceUpload = sheetUpload<{ imei: string }>(
    {
      chooseLabel: 'List of devices',
      submitLabel: () => `${this.listAction()} list`,
      columns: { imei: 'required' },
      messages: { wrongFile: 'please insert only excel file (.xlsx)' },
    },
    async devices => {
      const isChanged = await this.changeDevices(this.listAction(), devices);
      if (isChanged) this.listAction.set('Enable');
      return isChanged;
    },
  );

  protected async changeEnteredDevice() {
    const isChanged = await this.changeDevices(this.action(), [{ imei: this.imei() }]);
    if (!isChanged) return;
    this.imei.set('');
    this.action.set('Enable');
  }

  /** Returns whether the server confirmed the change. Without a clear response, it may still have gone through. */
  private async changeDevices(action: Action, devices: { imei: string }[]) {
    const query = { type: action.toLowerCase(), disabledby: this.userId };
    const isChanged = await this.serverActions.submit(post('/site/vehicleuserremoved', devices, query), {
      successResponse: showAsReceived('Successfully Disabled', 'Successfully Enabled'),
      skipRetryConfirmation: true,
    });
    if (isChanged) this.blockedDevices.reload();
    return isChanged;
  }
}
