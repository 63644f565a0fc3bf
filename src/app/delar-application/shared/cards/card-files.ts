import { inject } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { ExportExcelService } from '@app/services/export/export-excel.service';
import { Request } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';

/** Writes the cards of a request or a batch into a spreadsheet that the providers take. */
export function cardFiles<T extends object>(columns: readonly (readonly [field: keyof T, title: string])[]) {
  const answers = inject(Answers);
  const excel = inject(ExportExcelService);
  return async (request: Request) => {
    const { accepted, value } = await answers.send<T[]>(request, {
      // The first row may be a refusal.
      accepted: { when: (cards, text) => isRecordList(cards) && !text, say: '' },
      loader: false,
      harmless: true,
    });
    if (!accepted) return;
    await excel.generateExcel({
      headers: columns.map(([, title]) => title),
      data: value!.map(card => columns.map(([field]) => card[field])),
    });
  };
}
