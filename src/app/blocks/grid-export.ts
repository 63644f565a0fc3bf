import { inject, Injectable } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { ExportExcelService } from '@app/services/export/export-excel.service';
import { Column, isField } from './data-grid/column';

export interface GridExport {
  title: string;
  /** Shown instead of writing an empty file; an empty text says nothing. */
  whenEmpty?: string;
}

/** All loaded records as they are, whatever the grid sorts or hides, under the records' own field names. */
export function exportTable<T extends object>(rows: readonly T[], columns: readonly Column<T>[]) {
  const shown = new Set<string>(columns.filter(isField).map(column => column.field));
  const headers = Object.keys(rows[0]).filter(key => shown.has(key)) as (keyof T & string)[];
  return { headers, data: rows.map(row => headers.map(key => row[key])) };
}

@Injectable({ providedIn: 'root' })
export class GridExporter {
  private readonly dialogs = inject(Dialogs);
  private readonly excel = inject(ExportExcelService);

  async save<T extends object>(rows: readonly T[], columns: readonly Column<T>[], { title, whenEmpty }: GridExport) {
    if (rows.length > 0) return this.excel.exportExcel({ title, ...exportTable(rows, columns) });
    const message = whenEmpty ?? 'No Data Available For Export.';
    if (message) await this.dialogs.showConfirm(message);
  }
}
