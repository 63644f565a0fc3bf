import { Component, inject, linkedSignal } from '@angular/core';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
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

interface ImeiIssue {
  imei: string;
  issue: string;
}

/**
 * The server's result for one device, with the IMEI as the only key, e.g. `{ '123456789012345': 'Device Persisted' }`.
 */
type DeviceResult = Record<string, string>;

const toIssue = (result: DeviceResult): ImeiIssue => ({
  imei: Object.keys(result).join(),
  issue: Object.values(result).join(),
});
const isStored = (result: DeviceResult) => toIssue(result).issue === 'Device Persisted';

/**
 * Whether the server accepted the file, in which case it returns a result for each device. Returns `'unclear'` if the
 * response contains neither a list nor a message.
 */
function isFileAccepted(results: unknown, refusal: string) {
  if (isRecordList(results)) return results.length > 0;
  return refusal ? false : 'unclear';
}

/** Uploads new devices to the stock, then lists any that the server didn't store. */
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
        SIM_NO2: 'textOrPlaceholder',
        PROVIDER: 'required',
        PROVIDER2: 'textOrPlaceholder',
        MANUFACTURE: 'required',
        DEALER_ID: 'textOrPlaceholder',
        MODEL: 'raw',
      },
      includeOtherColumns: true,
      requiresOneOf: ['IMEI_NO', 'MODEL'],
      keepsWrongFile: true,
    },
    rows => this.storeDevices(rows),
  );

  /**
   * Devices that the server didn't store. Cleared when the user chooses another file, but not when the file is removed.
   */
  protected readonly issues = linkedSignal<File | undefined, ImeiIssue[] | undefined>({
    source: this.upload.file,
    computation: (file, previous) => (file ? undefined : previous?.value),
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

  /** Uploads the devices and lists any that the server didn't store. Returns whether to remove the chosen file. */
  private async storeDevices(devices: StockRow[]) {
    const request = post('/global/comp/inventory', devices);
    const { accepted, value: results = [] } = await this.serverActions.send<DeviceResult[]>(request, {
      successResponse: {
        isSuccess: isFileAccepted,
        expectedResponse: 'a list of results',
        message: results => (results.some(isStored) ? 'uploaded' : noMessage),
      },
      // The server rejects a file by returning an empty list, so there is no message text to match.
      refusalMessages: { '': 'Please insert a value excell file only' },
      noResponseHint: 'Please check Device inventory to see whether the devices were saved.',
    });
    if (!accepted) return false;

    const issues = results.filter(result => !isStored(result)).map(toIssue);
    const hasIssues = issues.length > 0;
    const areNoneStored = issues.length === results.length;
    this.issues.set(hasIssues ? issues : undefined);
    if (areNoneStored) void this.dialogs.showAlert('No devices were saved. The list shows the reasons.', 'error');

    // If any devices failed, remove the file: the user has to correct it and choose it again. If all of them were
    // stored, leave it selected.
    const shouldRemoveFile = hasIssues;
    return shouldRemoveFile;
  }
}
