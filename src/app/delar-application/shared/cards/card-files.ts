import { inject } from '@angular/core';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { ExportExcelService } from '@app/services/export/export-excel.service';
import { Request } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';

/** Returns a function that exports the cards of a request or batch as a spreadsheet for the providers. */
export function createCardExport<T extends object>(columns: readonly (readonly [field: keyof T, title: string])[]) {
  const serverActions = inject(ServerActions);
  const exportExcelService = inject(ExportExcelService);
  return async (request: Request) => {
    const { accepted, value: cards } = await serverActions.send<T[]>(request, {
      // A refusal may be a list too, with its text in the first row.
      successResponse: {
        isSuccess: (response, refusalText) => isRecordList(response) && !refusalText,
        message: noMessage,
      },
      loader: false,
      isIdempotent: true,
    });
    if (!accepted) return;
    await exportExcelService.generateExcel({
      headers: columns.map(([, title]) => title),
      data: cards!.map(card => columns.map(([field]) => card[field])),
    });
  };
}
