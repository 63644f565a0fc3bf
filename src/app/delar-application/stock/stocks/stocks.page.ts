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
import { hasValue } from '@app/services/missing-values';
import { listResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { AddImeiCompanyPage } from '../../shared/add-imei-company/add-imei-company.page';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { DealerlistComponent } from '../../shared/dealers/dealerlist.component';
import { StockTransfer } from '../../shared/dealers/stock-transfer';
import { Stock } from '../stock';

export interface StockDevice {
  imei: string;
  simno: string;
  vltdsno: string;
  serialno: string;
  slotno: string;
  /** For devices of a sub-dealer: the name and suffix of that dealer, and the suffix of the previous one. */
  dealer?: string;
  currentAgency?: string;
  previousAgency?: string;
}

const takeBack = {
  header: 'Assign Stock',
  message: 'Are you sure? You want to re-assign this stock to your company',
  ok: 'Confirm',
};

/** Assigns the dealer's stock to sub-dealers, and takes it back. */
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
  private readonly stock = inject(StockTransfer);
  private readonly suffix = inject(DealerSession).dealer.companySuffix;

  protected readonly mode = inject(Stock).mode;
  private readonly isAssigning = () => this.mode() === 'Assign';
  private readonly isRevoking = () => this.mode() === 'Revoke';

  protected readonly devices = listResource<StockDevice>(() =>
    post('/global/getImeiNoDetail', {
      suffix: this.suffix,
      mode: this.isAssigning() ? 'stock' : 'revoke',
    }),
  );

  protected readonly table: Table<StockDevice> = {
    rows: this.devices,
    key: 'imei',
    emptyMessage: 'No devices',
    ticks: 'many',
    emptyCells: { text: '--', alsoEmpty: [','] },
    columns: (): Column<StockDevice>[] => [
      { field: 'imei', title: 'IMEI No' },
      ...(this.isRevoking() ? [{ field: 'dealer', title: 'Dealer' } as const] : []),
      { field: 'simno', title: 'SIM No' },
      { field: 'vltdsno', title: 'VLTD No' },
      { field: 'serialno', title: 'Box No' },
      { field: 'slotno', title: 'Slot No' },
      ...(this.isAssigning()
        ? [{ button: 'Assign to company', edits: true, onClick: (device: StockDevice) => this.giveToCompany(device) }]
        : []),
    ],
    actions: [
      {
        label: 'Assign selected',
        icon: 'cloud-upload-outline',
        primary: true,
        edits: true,
        when: this.isAssigning,
        onTicked: devices => this.assign(devices.map(({ imei }) => imei)),
      },
      {
        label: 'Revoke selected',
        icon: 'cloud-download-outline',
        primary: true,
        requiresUnchangedRows: true,
        when: this.isRevoking,
        confirmation: takeBack,
        onTicked: devices => this.revoke(devices),
      },
      { when: this.isAssigning, upload: this.imeiSheet('Assign', imeis => this.assign(imeis)) },
      { when: this.isRevoking, upload: this.imeiSheet('Revoke', imeis => this.revokeListed(imeis)) },
    ],
    exports: () => [excelFile(this.mode())],
  };

  private imeiSheet(submitLabel: string, send: (imeis: string[]) => Promise<boolean>) {
    return sheetUpload<{ imeino: string }>({ submitLabel, columns: { imeino: 'required' } }, rows =>
      send(rows.map(({ imeino }) => imeino)),
    );
  }

  private async giveToCompany({ imei, simno }: StockDevice) {
    const device = await this.serverActions.withLoader(this.dealerLists.loadInventoryDevice(imei));
    if (!device) return this.dialogs.presentNoResponse();
    const { manufacturerName: manufacture, provider, modelName: modal, simCardNo } = device;
    if (![manufacture, provider, modal, simCardNo].some(hasValue))
      return this.dialogs.presentToast('The inventory has no record of this device.', 'refusal');
    // Some servers list these as numbers.
    const texts = { imei: String(imei), simno: simno && String(simno) };
    const imeiDetails = { manufacture, provider, checked: 'false', modal, ...texts };
    return this.popups.open(AddImeiCompanyPage, { imeiDetails });
  }

  private async assign(imeis: string[]) {
    return this.moved(!!(await this.popups.open(DealerlistComponent, { imeis })));
  }

  /** Returns each device to its previous dealer. */
  private async revoke(devices: readonly StockDevice[]) {
    const transfers = devices.map(({ imei, currentAgency, previousAgency }) => ({
      fromDelar: currentAgency ?? '',
      toDelar: previousAgency ?? '',
      imeiNo: [imei],
    }));
    const refusalMessages = (reason: string, at: number) =>
      `${reason === 'Error' ? 'Reassign error' : reason}: ${devices[at].imei}`;
    this.moved(await this.stock.send(transfers, { refusalMessages }));
  }

  private async revokeListed(imeiNo: string[]) {
    if (!(await this.questions.ask(takeBack))) return false;
    return this.moved(await this.stock.send([{ fromDelar: '---', toDelar: this.suffix, imeiNo }]));
  }

  private moved(haveMoved: boolean) {
    if (haveMoved) this.devices.reload();
    return haveMoved;
  }
}
