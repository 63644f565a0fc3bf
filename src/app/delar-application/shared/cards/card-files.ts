import { inject } from '@angular/core';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { ExportExcelService } from '@app/services/export/export-excel.service';
import { Request } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';

/** Returns a function that loads the SIM cards in a service request or batch and exports them as a spreadsheet. */
export function createCardExport<T extends object>(columns: readonly (readonly [field: keyof T, title: string])[]) {
  const serverActions = inject(ServerActions);
  const exportExcelService = inject(ExportExcelService);
  return async (request: Request) => {
    const { accepted, value: cards } = await serverActions.send<T[]>(request, {
      // A list doesn't always mean success, because its first row can contain an error message.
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
