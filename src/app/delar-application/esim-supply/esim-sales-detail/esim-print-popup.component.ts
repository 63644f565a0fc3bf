import { Component, inject, input } from '@angular/core';
import { map } from 'rxjs';
import { EmptyCells } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Printing } from '@app/blocks/printing/printing';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { manufacturer } from '@app/services/session/manufacturer';
import { buildBoxDevicesRequest, BoxedDevice } from '../boxes';
import { BoxStickerComponent, StickerBox } from './box-sticker.component';
import { loneComma } from '../../shared/lone-comma';

const emptyCells: EmptyCells = { text: '0', alsoEmpty: [loneComma] };

/** Lists the boxes sold on an invoice, and prints their stickers. */
@Component({
  selector: 'app-esim-print-popup',
  imports: [ListPage],
  template: `<app-list-page popup heading="Box stickers" [table]="boxes" />`,
})
export class EsimPrintPopupComponent {
  private readonly printing = inject(Printing);
  private readonly server = inject(Server);

  /** Any delivery on the invoice. Only its invoice number matters. */
  readonly value = input.required<{ invoiceno: string }>();
  private readonly delivery = this.value;

  protected readonly boxes: Table<StickerBox> = {
    rows: listResource<StickerBox>(() => get('/esim/getBoxStickerPrint', { invoiceno: this.delivery().invoiceno })),
    emptyCells,
    columns: [
      { field: 'sno', title: 'S.No' },
      { field: 'serialno', title: 'New Box Number', rowHeader: true },
      { field: 'boxno', title: 'Old Box Number' },
      { field: 'boxquantity', title: 'Quantity' },
      { button: 'Print', title: 'Print', onClick: box => this.printSticker(box) },
    ],
  };

  /** Prints a box's sticker. Always requests the devices with the manufacturer's company ID, not the user's. */
  private printSticker(box: StickerBox) {
    const devices = this.server.loadList<BoxedDevice>(buildBoxDevicesRequest(manufacturer.companyId, box.serialno));
    const stickerInputs = devices.pipe(map(loadedDevices => loadedDevices && { box, devices: loadedDevices }));
    void this.printing.print(`Box ${box.serialno}`, BoxStickerComponent, stickerInputs);
  }
}
