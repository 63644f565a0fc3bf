import { Component, inject, viewChild } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { buildOwnerFields } from '../../shared/record-fields';
import { InventoryItem } from '../inventory-item';
import { InventoryTableComponent } from './inventory-table.component';

/** An item of the spreadsheet, with the fields that the upload adds. */
type SentItem = InventoryItem &
  ReturnType<typeof buildOwnerFields> & { userid: string; status: boolean; createdby: string };

/** The company's inventory, which the user updates by uploading a spreadsheet. */
@Component({
  selector: 'app-inventory',
  imports: [InventoryTableComponent, SheetRowsComponent],
  template: `<app-inventory-table><app-sheet-rows [upload]="upload" /></app-inventory-table>`,
})
export class InventoryPage {
  private readonly serverActions = inject(ServerActions);
  private readonly user = inject(Session).user();
  private readonly table = viewChild.required(InventoryTableComponent);

  protected readonly upload = sheetUpload<SentItem>(
    {
      submitLabel: 'Send',
      columns: {
        itemno: 'textOrPlaceholder',
        description: 'textOrPlaceholder',
        partno: 'textOrPlaceholder',
        type: 'textOrPlaceholder',
        documentno: 'textOrPlaceholder',
        locationcode: 'textOrPlaceholder',
        actualamount: 'textOrPlaceholder',
        expectedamount: 'textOrPlaceholder',
        quantity: 'textOrPlaceholder',
        facode: 'optional',
        entrytype: 'textOrPlaceholder',
        companystructure: 'textOrPlaceholder',
        assettype: 'textOrPlaceholder',
        assetdescrption: 'textOrPlaceholder',
        remarks: 'textOrPlaceholder',
        fgtype: 'optional',
        entryno: 'textOrPlaceholder',
        month: 'textOrPlaceholder',
      },
      // Accept dates too, because spreadsheet programs convert a month such as "Mar 2026" to a date.
      dates: { month: 'orText' },
      // Reject rows without an item, such as unlabelled totals below the table.
      findRecordError: (item, rowNumber) => !isIdentified(item) && `Row ${rowNumber} has no item`,
      includeOtherColumns: true,
      addedValues: { ...buildOwnerFields(this.user), userid: '', status: true, createdby: this.user.userId },
      messages: {
        wrongFile: 'please insert only excel file (.xlsx)',
        noRecords: "check your excell file,don't enter blank spaces",
      },
      showErrorsAs: 'toast',
    },
    async items => {
      const isAccepted = await this.serverActions.submit(post('/inventorymaster/fmsSaveInventoryMaster', items), {
        successResponse: { 'Inventory Updated Successfully': 'Inventory Upload Sucessfully' },
        refusalMessages: 'please insert valid excel file (.xlsx)',
        showMessageAs: 'toast',
      });
      if (isAccepted) this.table().items.reload();
      return isAccepted;
    },
  );
}

/** The text of empty cells after the import. In optional columns, such as `facode`, they stay empty. */
const emptyCellText = 'undefined';

/** Whether a row contains anything that identifies an item. */
const isIdentified = ({ itemno, description, partno, facode, assetdescrption }: InventoryItem) =>
  !!facode || [itemno, description, partno, assetdescrption].some(text => text !== emptyCellText);
