import { Component, inject } from '@angular/core';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { GridExporter, excelFile } from '@app/blocks/grid-export';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { post } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';
import { EsimDevice } from '../../shared/cards/esim-device';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';

const downloadedFields = [
  'iccidno1',
  'iccidno2',
  'sim1',
  'sim2',
  'provider1',
  'provider2',
  'imsi1',
  'imsi2',
  'imei',
  'cardactivationdate',
  'cardenddate',
  'cardstatus',
] as const;

/** Popup that takes a spreadsheet of ICCIDs and downloads the SIM numbers and other data of those cards. */
@Component({
  selector: 'app-download-msisdn',
  imports: [PopupComponent, SheetRowsComponent],
  template: `
    <app-popup heading="MSISDN download">
      <app-sheet-rows [upload]="iccidSheet" />
    </app-popup>
  `,
})
export class DownloadMsisdnComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly exporter = inject(GridExporter);
  private readonly popup = inject(Popup);

  protected readonly iccidSheet = sheetUpload<{ iccidno: string }>(
    {
      columns: { iccidno: 'required' },
      chooseLabel: 'Choose spreadsheet',
      submitLabel: 'Download',
      messages: {
        wrongFile: 'please insert only excel file (.xlsx)',
        noRecords: "Check your excel file, don't enter blank spaces",
      },
    },
    iccids => this.downloadCards(iccids),
  );

  /**
   * Returns whether to clear the selected spreadsheet. We also clear it after a refusal, because the user has to choose
   * a different one. If there's no clear response, it stays selected for a retry.
   */
  private async downloadCards(iccids: { iccidno: string }[]) {
    const outcome = await this.serverActions.send<EsimDevice[]>(post('/esim/getDownloadMSISDN', iccids), {
      successResponse: { isSuccess: response => isRecordList(response) && response.length > 0, message: noMessage },
      // If the server doesn't know any of the ICCIDs, it responds with an empty list, so there's no error text to show.
      refusalMessages: { '': 'Invalid ICCID Number' },
      isIdempotent: true,
    });
    if (outcome.accepted) await this.exportAndClose(outcome.value!);

    const hasResponse = outcome.text !== undefined;
    const shouldRemoveFile = hasResponse;
    return shouldRemoveFile;
  }

  private async exportAndClose(cards: EsimDevice[]) {
    const columns = downloadedFields.map((field): FieldColumn<EsimDevice> => ({ field, title: field }));
    await this.exporter.export(cards, columns, excelFile('Esim Download MSISDN'));
    await this.popup.close();
  }
}
