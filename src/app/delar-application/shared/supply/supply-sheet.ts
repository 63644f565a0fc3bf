import { inject } from '@angular/core';
import { SheetOptions, sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { DealerSession } from '@app/services/session/dealer-session';

/** Who sends a record, and what the servers fill in by themselves. */
export interface Origin {
  createdby: string;
  createddate: string | null;
  updatedby: string | null;
  updateddate: string | null;
}

/** The cards or devices of an order, which go with the form that tells about it. */
export function supplySheet<R extends Origin>({ columns, template }: Pick<SheetOptions<R>, 'columns' | 'template'>) {
  const { userId } = inject(DealerSession).dealer;
  const origin: Origin = { createdby: userId, createddate: null, updatedby: null, updateddate: null };
  return sheetUpload<R>({
    columns,
    addedValues: origin as Partial<R>,
    label: 'Choose spreadsheet',
    texts: {
      wrongFile: 'please insert only excel file (.xlsx)',
      noRecords: "check your excell file,don't enter blank spaces",
    },
    template,
  });
}
