import { Component, inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { Action } from '@app/blocks/list-page/action';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { openLink } from '@app/services/open-link';
import { post } from '@app/services/server/request';
import { looksLikeError } from '@app/services/server/response-meaning';
import { IccidDetail, Stock } from '../stock';
import { InventoryField, InventoryPopupComponent } from './inventory-popup.component';
import { ViewCommentsComponent } from './view-comments.component';

/** Lists the company's devices along with their SIM cards and Track Now links. */
@Component({
  selector: 'app-inventory-details',
  imports: [ListPage],
  template: `<app-list-page heading="Device inventory" [table]="table" />`,
})
export class InventoryDetailsPage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly stock = inject(Stock);

  protected readonly devices = serverResource(() => this.stock.loadInventory(), []);

  protected readonly table: Table<IccidDetail> = {
    rows: this.devices,
    key: 'imeino',
    ticks: 'many',
    emptyCells: { text: '---' },
    columns: [
      { field: 'companyid', title: 'Company Id' },
      { field: 'imeino', title: 'Imei Number', rowHeader: true },
      { field: 'simcardno1', title: 'Sim 1 Number' },
      { field: 'simcardno2', title: 'Sim 2 Number' },
      { field: 'vehiclenumber', title: 'Plate No', width: 120 },
      { field: 'createddate', title: 'Created Date', kind: 'date' },
      { field: 'linkApi', title: 'Track Now Link' },
      { button: 'Track Now', onClick: device => this.openTrackNow(device) },
    ],
    actions: [
      {
        label: 'Add Track Now',
        icon: 'link-outline',
        primary: true,
        refreshRowsFirst: true,
        confirmation: { header: 'Add Track Now', message: 'Are you sure you want to Add Track Now?' },
        onTicked: devices => this.addTrackNow(devices),
      },
      this.createEditAction('Slot'),
      this.createEditAction('Esim Provider'),
      this.createEditAction('Expiry Date'),
      this.createEditAction('Comments'),
      {
        label: 'View comments',
        onRow: device => this.popups.open(ViewCommentsComponent, { value: device }),
      },
    ],
  };

  private createEditAction(field: InventoryField): Action<IccidDetail> {
    return {
      label: field,
      refreshRowsFirst: true,
      onRow: async device => {
        await this.popups.open(InventoryPopupComponent, { value: device, mode: field });
        this.devices.reload();
      },
    };
  }

  private openTrackNow({ linkApi }: IccidDetail) {
    if (!openLink(linkApi)) void this.dialogs.presentToast('This device has no Track Now link');
  }

  private async addTrackNow(devices: readonly IccidDetail[]) {
    const entries = devices.map(({ imeino, companyid, userid }) => ({
      imeiNo: imeino,
      companyId: companyid,
      userId: userid,
    }));
    const isAdded = await this.serverActions.submit(post('/tracknow/generateBulkTrackNow', entries), {
      successResponse: { isSuccess: isTrackNowAdded, message: 'Successfully Add Track Now.' },
    });
    if (isAdded) this.devices.reload();
  }
}

/** Whether the Track Now links were added. An empty record counts as a success, but a blank response is `'unclear'`. */
function isTrackNowAdded(response: unknown, text: string) {
  if (!response) return 'unclear';
  const isRefused = text === 'Already Assined this IMEI' || looksLikeError(response);
  return !isRefused;
}
