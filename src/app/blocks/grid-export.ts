import { inject, Injectable, Injector } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { ExportExcelService } from '@app/services/export/export-excel.service';
import { hasValue } from '@app/services/missing-values';
import { parseNumber } from '@app/services/numbers';
import { phoneLayout } from '@app/services/phone/device';
import { Progress } from '@app/services/progress';
import { Column, EmptyCells, FieldColumn, fieldsIn, groupColumns, isField, isNumeric } from './data-grid/column';
import { ListPaperComponent } from './printing/list-paper.component';
import { Printing } from './printing/printing';

/**
 * What a list can be kept as. A file holds all loaded records, whatever the grid sorts or hides; paper shows what the
 * grid does.
 */
export interface ListExport<T = unknown> {
  kind: 'sheet' | 'pdf' | 'paper';
  title: string;
  /** What a sheet with groups of columns is called within its file, if not like it. */
  sheet?: string;
  /** Without any, the file has the list's own, under the records' field names. */
  columns?: readonly FieldColumn<T>[];
  /**
   * Shown instead of writing an empty file; an empty text says nothing. A file with columns of its own is written all
   * the same, with its headings.
   */
  whenEmpty?: string;
}

export const excelFile = <T>(
  title: string,
  columns?: readonly FieldColumn<T>[],
  whenEmpty?: string,
): ListExport<T> => ({
  kind: 'sheet',
  title,
  columns,
  whenEmpty,
});

export const pdfFile = <T>(title: string, columns: readonly FieldColumn<T>[], whenEmpty?: string): ListExport<T> => ({
  kind: 'pdf',
  title,
  columns,
  whenEmpty,
});

export const printout = (title: string): ListExport => ({ kind: 'paper', title });

interface Table {
  headers: string[];
  data: unknown[][];
}

/** A spreadsheet adds up numbers only, and some servers write them as texts. */
const asNumber = (value: unknown) => (Math.abs(parseNumber(value)) < 1e11 ? parseNumber(value) : value);

/**
 * The values as the server gave them, numbers as numbers if the file `counts`. Where the list shows a number for a
 * missing one, the file has it too, but only among numbers: a 0 is no plate and no document.
 */
export function exportTable<T extends object>(
  rows: readonly T[],
  shown: readonly Column<T>[],
  empty: EmptyCells,
  own?: readonly FieldColumn<T>[],
  counts = false,
): Table {
  const missing = /^\d+$/.test(empty.text) ? Number(empty.text) : undefined;
  const numbers = new Set<keyof T>(
    [...shown, ...(own ?? [])]
      .filter(isField)
      .filter(isNumeric)
      .map(({ field }) => field),
  );
  const valueOf = (row: T, key: keyof T) => {
    const value: unknown = row[key];
    if (!numbers.has(key)) return value;
    if (!hasValue(value)) return missing ?? value;
    return counts ? asNumber(value) : value;
  };
  const fields = new Set(shown.map(column => (isField(column) ? column.field : column.exportField)));
  const keys = own?.map(({ field }) => field) ?? fieldsIn(rows).filter(key => fields.has(key));
  return {
    headers: own?.map(({ title }) => title) ?? keys,
    data: rows.map(row => keys.map(key => valueOf(row, key))),
  };
}

/** Columns without a group have their title in the upper of two lines. */
export const groupedHeadings = <T>(columns: readonly FieldColumn<T>[]) => ({
  groups: groupColumns(columns).map(({ title, columns }) => ({
    title: title ?? columns[0].title,
    span: columns.length,
  })),
  headers: columns.map(({ group, title }) => (group ? title : '')),
});

@Injectable({ providedIn: 'root' })
export class GridExporter {
  private readonly dialogs = inject(Dialogs);
  private readonly excel = inject(ExportExcelService);
  private readonly injector = inject(Injector);
  private readonly printing = inject(Printing);
  private readonly progress = inject(Progress);

  /** Paper is asked for within a click, and gets the rows as they are seen. */
  async save<T extends object>(
    rows: readonly T[],
    shown: readonly Column<T>[],
    { kind, title, sheet = title, columns, whenEmpty }: ListExport<T>,
    empty: EmptyCells = { text: '' },
  ) {
    if (kind === 'paper') {
      const content = { heading: title, rows, columns: (columns ?? shown).filter(isField), empty };
      return void this.printing.open(title, ListPaperComponent, content, 'width=800,height=500');
    }
    if (!rows.length && (!columns || whenEmpty !== undefined)) {
      const message = whenEmpty ?? 'No Data Available For Export.';
      return message ? this.dialogs.showConfirm(message) : undefined;
    }
    const { headers, data } = exportTable(rows, shown, empty, columns, kind === 'sheet');
    if (kind === 'sheet' && columns?.some(({ group }) => group)) {
      return this.excel.exportGroups({ title, sheet, ...groupedHeadings(columns), data });
    }
    if (kind === 'sheet') return this.excel.exportExcel({ title, headers, data });
    const { PdfExport } = await this.progress.track(import('@app/services/export/pdf-export'));
    return this.injector.get(PdfExport).createPdf(headers, data, phoneLayout.matches ? 'phone' : 'desktop', title);
  }
}
