import { inject, Injectable, Injector } from '@angular/core';
import { isTimestamp } from '@app/services/dates';
import { Dialogs } from '@app/services/dialogs';
import { ExportExcelService } from '@app/services/export/export-excel.service';
import { hasValue } from '@app/services/missing-values';
import { parseNumber } from '@app/services/numbers';
import { phoneLayout } from '@app/services/phone/device';
import { Progress } from '@app/services/progress';
import {
  Column,
  EmptyCells,
  FieldColumn,
  getCellText,
  getFieldNames,
  groupColumns,
  isDateColumn,
  isFieldColumn,
  isNumericColumn,
} from './data-grid/column';
import { ListPaperComponent } from './printing/list-paper.component';
import { Printing } from './printing/printing';

/**
 * A file or printout that users can create from a list. On list pages, files contain all loaded records in their
 * original order, whereas printouts match the grid's current filters and sort order.
 */
export interface ListExport<T = unknown> {
  kind: 'sheet' | 'pdf' | 'paper';
  title: string;
  /** Name of the worksheet. Defaults to the title. Only used if the columns have groups. */
  sheetName?: string;
  /**
   * Columns to export. By default, a file has the same columns as the list, but in the order of the records' fields and
   * with the field names as headings.
   */
  fileColumns?: readonly FieldColumn<T>[];
  /**
   * Message to show instead of creating a file if there are no rows. Without it, we still create the file if it has
   * `fileColumns`, with nothing but the headings. Otherwise, we show a generic message.
   */
  emptyMessage?: string;
  /** If there are no rows, don't create a file, and don't show a message either. */
  skipIfEmpty?: boolean;
}

export const excelFile = <T>(title: string, fileColumns?: readonly FieldColumn<T>[]): ListExport<T> => ({
  kind: 'sheet',
  title,
  fileColumns,
});

export const pdfFile = <T>(title: string, fileColumns: readonly FieldColumn<T>[]): ListExport<T> => ({
  kind: 'pdf',
  title,
  fileColumns,
});

export const printout = (title: string): ListExport => ({ kind: 'paper', title });

interface ExportTableOptions<T> {
  listColumns: readonly Column<T>[];
  emptyCells: EmptyCells;
  /** See `ListExport.fileColumns`. */
  fileColumns?: readonly FieldColumn<T>[];
  convertNumbers?: boolean;
}

interface ExportTable {
  headers: string[];
  data: unknown[][];
}

/** Numbers this large, such as IMEIs, are identifiers. We keep them as text, because spreadsheets can round them. */
const minIdentifier = 1e11;

const toSpreadsheetNumber = (value: unknown) => {
  const number = parseNumber(value);
  return Math.abs(number) < minIdentifier ? number : value;
};

/**
 * Builds the headings and rows of a file. With `convertNumbers`, text from the server becomes real numbers in numeric
 * columns, so that a spreadsheet can add them up.
 */
export function buildExportTable<T extends object>(
  rows: readonly T[],
  { listColumns, emptyCells, fileColumns, convertNumbers }: ExportTableOptions<T>,
): ExportTable {
  // If the list fills its empty cells with a number, such as 0, do the same in the file, but only in numeric columns.
  const isNumberShownIfEmpty = /^\d+$/.test(emptyCells.text);
  const numberForEmptyCells = isNumberShownIfEmpty ? Number(emptyCells.text) : undefined;
  const fieldColumns = [...listColumns, ...(fileColumns ?? [])].filter(isFieldColumn);
  const numericFields = new Set<keyof T>(fieldColumns.filter(isNumericColumn).map(({ field }) => field));
  const dateColumns = new Map<keyof T, FieldColumn<T>>(
    fieldColumns.filter(isDateColumn).map(column => [column.field, column]),
  );
  const toFileValue = (row: T, field: keyof T) => {
    const value: unknown = row[field];
    const dateColumn = dateColumns.get(field);
    // Like lists, files only convert timestamps in milliseconds.
    if (dateColumn && isTimestamp(value)) return getCellText(dateColumn, row, emptyCells);
    if (!numericFields.has(field)) return value;
    if (!hasValue(value)) return numberForEmptyCells ?? value;
    return convertNumbers ? toSpreadsheetNumber(value) : value;
  };

  const buildData = (fields: readonly (keyof T)[]) => rows.map(row => fields.map(field => toFileValue(row, field)));

  if (fileColumns) {
    const fields = fileColumns.map(({ field }) => field);
    return { headers: fileColumns.map(({ title }) => title), data: buildData(fields) };
  }
  const listedFields = new Set(listColumns.map(column => (isFieldColumn(column) ? column.field : column.exportField)));
  const fieldsInRecordOrder = getFieldNames(rows).filter(field => listedFields.has(field));
  return { headers: fieldsInRecordOrder, data: buildData(fieldsInRecordOrder) };
}

/**
 * Builds two rows of headings: the groups, each with the number of columns it spans, and the column titles below them.
 * If a column has no group, its title goes in the top row.
 */
export const buildGroupedHeadings = <T>(columns: readonly FieldColumn<T>[]) => ({
  groups: groupColumns(columns).map(({ title, columns }) => ({
    title: title ?? columns[0].title,
    span: columns.length,
  })),
  headers: columns.map(({ group, title }) => (group ? title : '')),
});

/** Exports lists to files, or prints them. */
@Injectable({ providedIn: 'root' })
export class GridExporter {
  private readonly dialogs = inject(Dialogs);
  private readonly excel = inject(ExportExcelService);
  private readonly injector = inject(Injector);
  private readonly printing = inject(Printing);
  private readonly progress = inject(Progress);

  /**
   * Creates the file or prints the list. If the kind is `paper`, call this directly in the click handler, because
   * browsers block print windows that open later.
   */
  async export<T extends object>(
    rows: readonly T[],
    listColumns: readonly Column<T>[],
    listExport: ListExport<T>,
    emptyCells: EmptyCells = { text: '' },
  ) {
    const { kind, title, fileColumns } = listExport;
    if (kind === 'paper') {
      const printedColumns = (fileColumns ?? listColumns).filter(isFieldColumn);
      const inputs = { heading: title, rows, columns: printedColumns, emptyCells };
      void this.printing.print(title, ListPaperComponent, inputs, 'width=800,height=500');
    } else {
      await this.writeFile(rows, listColumns, listExport, emptyCells);
    }
  }

  private async writeFile<T extends object>(
    rows: readonly T[],
    listColumns: readonly Column<T>[],
    { kind, title, sheetName = title, fileColumns, emptyMessage, skipIfEmpty }: ListExport<T>,
    emptyCells: EmptyCells,
  ) {
    if (!rows.length && skipIfEmpty) return undefined;
    const mayHaveOnlyHeadings = fileColumns && !emptyMessage;
    if (!rows.length && !mayHaveOnlyHeadings) {
      return this.dialogs.showAlert(emptyMessage ?? 'No Data Available For Export.');
    }
    const isSheet = kind === 'sheet';
    const tableOptions = { listColumns, emptyCells, fileColumns, convertNumbers: isSheet };
    const { headers, data } = buildExportTable(rows, tableOptions);
    if (isSheet) {
      return fileColumns?.some(({ group }) => group)
        ? this.excel.exportWithHeaderGroups({ title, sheet: sheetName, ...buildGroupedHeadings(fileColumns), data })
        : this.excel.exportExcel({ title, headers, data });
    }
    const { PdfExport } = await this.progress.track(import('@app/services/export/pdf-export'));
    return this.injector.get(PdfExport).createPdf(headers, data, phoneLayout.matches ? 'phone' : 'desktop', title);
  }
}
