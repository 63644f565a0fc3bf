import { Component, inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { Column } from '@app/blocks/data-grid/column';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Popups } from '@app/blocks/popup/popups';
import { Questions } from '@app/blocks/questions';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { Dialogs } from '@app/services/dialogs';
import { DealerSession } from '@app/services/session/dealer-session';
import { hasValue, textOrEmpty } from '@app/services/missing-values';
import { listResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { AddImeiCompanyPage } from '../../shared/add-imei-company/add-imei-company.page';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { DealerlistComponent } from '../../shared/dealers/dealerlist.component';
import { StockTransfer } from '../../shared/dealers/stock-transfer';
import { Stock } from '../stock';
import { loneComma } from '../../shared/lone-comma';

export interface StockDevice {
  imei: string;
  simno: string;
  vltdsno: string;
  serialno: string;
  slotno: string;
  /** Name of the sub-dealer who has the device. Like the next two fields, it's missing if no sub-dealer has it. */
  dealer?: string;
  /** Suffix that identifies the sub-dealer who has the device. */
  currentAgency?: string;
  /** Suffix that identifies the dealer who had the device before. */
  previousAgency?: string;
}

const revokeConfirmation = {
  header: 'Assign Stock',
  message: 'Are you sure? You want to re-assign this stock to your company',
  okLabel: 'Confirm',
};

/** Placeholder for the suffix of a device's current dealer. It tells the server to look up the dealer itself. */
const currentDealer = '---';

/** Lets dealers assign their stock to sub-dealers or companies, and take it back from sub-dealers. */
@Component({
  selector: 'app-stock-assign',
  imports: [ListPage, ModeSwitchComponent],
  template: `
    <app-list-page heading="Stocks" [table]="table">
      <app-mode-switch search label="What to do with stock" [modes]="['Assign', 'Revoke']" [(mode)]="mode" />
    </app-list-page>
  `,
})
export class StockAssignPage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly dealerLists = inject(DealerLists);
  private readonly popups = inject(Popups);
  private readonly questions = inject(Questions);
  private readonly stockTransfer = inject(StockTransfer);
  private readonly dealerSuffix = inject(DealerSession).dealer.companySuffix;

  protected readonly mode = inject(Stock).mode;
  private readonly isAssigning = () => this.mode() === 'Assign';
  private readonly isRevoking = () => this.mode() === 'Revoke';

  protected readonly devices = listResource<StockDevice>(() =>
    post('/global/getImeiNoDetail', {
      suffix: this.dealerSuffix,
      mode: this.isAssigning() ? 'stock' : 'revoke',
    }),
  );

  protected readonly table: Table<StockDevice> = {
    rows: this.devices,
    key: 'imei',
    emptyMessage: 'No devices',
    ticks: 'many',
    emptyCells: { text: '--', alsoEmpty: [loneComma] },
    columns: () => this.buildColumns(),
    actions: [
      {
        label: 'Assign selected',
        icon: 'cloud-upload-outline',
        primary: true,
        refreshRowsFirst: true,
        when: this.isAssigning,
        onTicked: devices => this.assign(devices.map(({ imei }) => imei)),
      },
      {
        label: 'Revoke selected',
        icon: 'cloud-download-outline',
        primary: true,
        cancelIfRowsChanged: true,
        when: this.isRevoking,
        confirmation: revokeConfirmation,
        onTicked: devices => this.revoke(devices),
      },
      { when: this.isAssigning, upload: this.createImeiUpload('Assign', imeis => this.assign(imeis)) },
      { when: this.isRevoking, upload: this.createImeiUpload('Revoke', imeis => this.revokeImeis(imeis)) },
    ],
    exports: () => [excelFile(this.mode())],
  };

  private buildColumns(): Column<StockDevice>[] {
    const imeiColumn: Column<StockDevice> = { field: 'imei', title: 'IMEI No' };
    const deviceColumns: Column<StockDevice>[] = [
      { field: 'simno', title: 'SIM No' },
      { field: 'vltdsno', title: 'VLTD No' },
      { field: 'serialno', title: 'Box No' },
      { field: 'slotno', title: 'Slot No' },
    ];
    if (this.isRevoking()) return [imeiColumn, { field: 'dealer', title: 'Dealer' }, ...deviceColumns];
    const assignButton: Column<StockDevice> = {
      button: 'Assign to company',
      refreshRowsFirst: true,
      onClick: device => this.assignToCompany(device),
    };
    return [imeiColumn, ...deviceColumns, assignButton];
  }

  private createImeiUpload(submitLabel: string, send: (imeis: string[]) => Promise<boolean>) {
    return sheetUpload<{ imeino: string }>({ submitLabel, columns: { imeino: 'required' } }, rows =>
      send(rows.map(({ imeino }) => imeino)),
    );
  }

  private async assignToCompany({ imei, simno }: StockDevice) {
    const device = await this.serverActions.withLoader(this.dealerLists.loadInventoryDevice(imei));
    if (!device) return this.dialogs.presentNoResponse();
    const { manufacturerName, provider, modelName, simCardNo } = device;
    const isInInventory = [manufacturerName, provider, modelName, simCardNo].some(hasValue);
    if (!isInInventory) return this.dialogs.presentToast('The inventory has no record of this device.', 'error');

    const imeiDetails = {
      manufacture: manufacturerName,
      provider,
      checked: 'false',
      // The form expects this misspelled key.
      modal: modelName,
      // Some servers send IMEIs as numbers.
      imei: String(imei),
      simno: textOrEmpty(simno) || textOrEmpty(simCardNo),
    };
    return this.popups.open(AddImeiCompanyPage, { imeiDetails });
  }

  /** Asks the user to choose a sub-dealer, and assigns the devices to them. */
  private async assign(imeis: string[]) {
    const successText = await this.popups.open(DealerlistComponent, { imeis });
    const isAssigned = !!successText;
    if (isAssigned) this.devices.reload();
    return isAssigned;
  }

  /** Sends each device back to its previous dealer. */
  private async revoke(devices: readonly StockDevice[]) {
    const transfers = devices.map(({ imei, currentAgency, previousAgency }) => ({
      fromDelar: currentAgency ?? '',
      toDelar: previousAgency ?? '',
      imeiNo: [imei],
    }));
    const buildRefusalMessage = (serverText: string, transferIndex: number) => {
      const reason = serverText === 'Error' ? 'Reassign error' : serverText;
      return `${reason}: ${devices[transferIndex].imei}`;
    };
    const isRevoked = await this.stockTransfer.transferDevices(transfers, {
      refusalMessages: buildRefusalMessage,
    });
    if (isRevoked) this.devices.reload();
  }

  /** Transfers the devices listed in a spreadsheet back to the logged-in dealer. */
  private async revokeImeis(imeis: string[]) {
    if (!(await this.questions.ask(revokeConfirmation))) return false;
    const transfer = { fromDelar: currentDealer, toDelar: this.dealerSuffix, imeiNo: imeis };
    const isRevoked = await this.stockTransfer.transferDevices([transfer]);
    if (isRevoked) this.devices.reload();
    return isRevoked;
  }
}
