import { Component, inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { serverResource, mapResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { missingValueDashes } from '../empty-cells';

/** A card and the IMEI of the device it's in. */
export interface UploadedCard {
  iccidno: string;
  imeino: string;
}

/** Uploads a spreadsheet of cards to renew. Each row needs the card's ICCID and the IMEI of the device it's in. */
@Component({
  selector: 'app-rsu-iccid-details',
  imports: [ListPage, SheetRowsComponent],
  template: `
    <app-list-page heading="Renewal card upload" [table]="table">
      <app-sheet-rows search [upload]="sheet" />
    </app-list-page>
  `,
})
export class RsuIccidDetailsPage {
  private readonly serverActions = inject(ServerActions);
  private readonly server = inject(Server);

  private readonly uploadedCards = serverResource(
    () =>
      this.server.loadRecordWithList<{ icciddetail: UploadedCard[] }>(
        get('/sensorise/getSensoriseRSUICCID'),
        'icciddetail',
      ),
    { icciddetail: [] },
  );
  protected readonly cards = mapResource(this.uploadedCards, ({ icciddetail }) => icciddetail);

  protected readonly sheet = sheetUpload<UploadedCard>(
    {
      columns: { iccidno: 'required', imeino: 'required' },
      includeOtherColumns: true,
      chooseLabel: 'Choose cards',
      messages: {
        wrongFile: 'please insert only excel file (.xlsx)',
        noRecords: "check your excell file,don't enter blank spaces",
      },
    },
    cards => this.saveCards(cards),
  );

  protected readonly table: Table<UploadedCard> = {
    rows: this.cards,
    emptyMessage: 'No cards',
    emptyCells: missingValueDashes,
    columns: [
      { field: 'iccidno', title: 'ICCID No' },
      { field: 'imeino', title: 'IMEI No' },
    ],
  };

  private async saveCards(cards: UploadedCard[]) {
    const isSaved = await this.serverActions.submit(post('/sensorise/saveSensoriseRSUICCID', cards), {
      successResponse: 'Sensorise RSU ICCID Saved Successfully',
      showMessageAs: 'toast',
    });
    this.cards.reload();
    return isSaved;
  }
}
