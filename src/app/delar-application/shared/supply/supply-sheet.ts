import { inject } from '@angular/core';
import { SheetOptions, sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { DealerSession } from '@app/services/session/dealer-session';

/** Who saved a record, and when. The server fills in the empty fields. */
export interface AuditFields {
  createdby: string;
  createddate: string | null;
  updatedby: string | null;
  updateddate: string | null;
}

/**
 * Creates a spreadsheet upload for the cards or devices in an order. The rows are sent together with the page's form.
 */
export function createSupplyUpload<R extends AuditFields>({
  columns,
  template,
}: Pick<SheetOptions<R>, 'columns' | 'template'>) {
  const { userId } = inject(DealerSession).dealer;
  const auditFields: AuditFields = { createdby: userId, createddate: null, updatedby: null, updateddate: null };
  return sheetUpload<R>({
    columns,
    addedValues: auditFields as Partial<R>,
    chooseLabel: 'Choose spreadsheet',
    messages: {
      wrongFile: 'please insert only excel file (.xlsx)',
      noRecords: "check your excell file,don't enter blank spaces",
    },
    template,
  });
}
