import { inject } from '@angular/core';
import { SheetOptions, sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { DealerSession } from '@app/services/session/dealer-session';

/** The sender of a record, and fields that the server fills in. */
export interface AuditFields {
  createdby: string;
  createddate: string | null;
  updatedby: string | null;
  updateddate: string | null;
}

/** Field for the spreadsheet with the cards or devices of an order. It is sent together with the form. */
export function createSupplyUpload<R extends AuditFields>({
  columns,
  template,
}: Pick<SheetOptions<R>, 'columns' | 'template'>) {
  const { userId } = inject(DealerSession).dealer;
  const origin: AuditFields = { createdby: userId, createddate: null, updatedby: null, updateddate: null };
  return sheetUpload<R>({
    columns,
    addedValues: origin as Partial<R>,
    chooseLabel: 'Choose spreadsheet',
    texts: {
      wrongFile: 'please insert only excel file (.xlsx)',
      noRecords: "check your excell file,don't enter blank spaces",
    },
    template,
  });
}
