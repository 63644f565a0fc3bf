import { Component, inject, viewChild } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { buildOwnerFields } from '../../shared/record-fields';
import { InventoryItem } from '../inventory-item';
import { InventoryTableComponent } from './inventory-table.component';

/** A row of the spreadsheet, plus the fields we add before uploading it. */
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
      // Allow dates as well as text, because spreadsheet programs convert a month such as "Mar 2026" to a date.
      dates: { month: 'orText' },
      // Reject the file if a row doesn't identify an item, such as an unlabelled total below the table.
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

/** What the import puts in place of a blank cell. In optional columns, such as `facode`, blank cells stay empty. */
const emptyCellText = 'undefined';

/** Whether a row contains anything that identifies an item. */
const isIdentified = ({ itemno, description, partno, facode, assetdescrption }: InventoryItem) =>
  !!facode || [itemno, description, partno, assetdescrption].some(text => text !== emptyCellText);
