import { Component, inject, linkedSignal } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { Dialogs } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';

export interface StockRow {
  IMEI_NO: string;
  SIM_NO: string;
  SIM_NO2: string;
  PROVIDER: string;
  PROVIDER2: string;
  MANUFACTURE: string;
  DEALER_ID: string;
  MODEL: string | number;
}

/** Whether the server stored a device. It returns one text for each IMEI. */
const isStored = (result: Record<string, string>) => Object.values(result).join() === 'Device Persisted';

interface ImeiIssue {
  imei: string;
  issue: string;
}

/** Adds new devices to the stock, and lists those that the server did not store. */
@Component({
  selector: 'app-stock-uploader',
  imports: [ListPage],
  template: `<app-list-page heading="Stock upload" [table]="table" />`,
})
export class StockUploaderPage {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);

  private readonly upload = sheetUpload<StockRow>(
    {
      columns: {
        IMEI_NO: 'required',
        SIM_NO: 'required',
        SIM_NO2: 'loose',
        PROVIDER: 'required',
        PROVIDER2: 'loose',
        MANUFACTURE: 'required',
        DEALER_ID: 'loose',
        MODEL: 'asRead',
      },
      includeOtherColumns: true,
      keys: ['IMEI_NO', 'MODEL'],
    },
    rows => this.store(rows),
  );

  /** Cleared when another file is selected. */
  protected readonly issues = linkedSignal<File | undefined, ImeiIssue[] | undefined>({
    source: this.upload.file,
    computation: (file, former) => (file ? undefined : former?.value),
  });

  protected readonly table: Table<ImeiIssue> = {
    rows: this.issues,
    prompt: 'Devices that could not be saved will be listed here.',
    columns: [
      { field: 'imei', title: 'IMEI' },
      { field: 'issue', title: 'ISSUE' },
    ],
    actions: [
      { upload: this.upload },
      { label: 'Reset', when: () => !!this.issues(), run: () => this.issues.set(undefined) },
    ],
  };

  /** The file stays chosen when all its devices are stored. */
  private async store(rows: StockRow[]) {
    const { accepted, value: results = [] } = await this.serverActions.send<Record<string, string>[]>(
      post('/global/comp/inventory', rows),
      {
        successResponse: {
          // An empty list means that the file was unusable. Without a list or text, the outcome is unknown.
          isSuccess: async (results, refusal) =>
            isRecordList(results) ? results.length > 0 : refusal ? false : undefined,
          message: results => (results.some(isStored) ? 'uploaded' : ''),
        },
        refusalMessages: { '': 'Please insert a value excell file only' },
        howToCheck: 'Please check Device inventory to see whether the devices were saved.',
      },
    );
    if (!accepted) return false;
    const issues = results
      .filter(result => !isStored(result))
      .map(result => ({ imei: Object.keys(result).join(), issue: Object.values(result).join() }));
    this.issues.set(issues.length ? issues : undefined);
    if (issues.length === results.length) {
      void this.dialogs.showConfirm('No devices were saved. The list shows the reasons.', 'refusal');
    }
    return issues.length > 0;
  }
}
