import { Type } from '@angular/core';
import type { Observable } from 'rxjs';
import { FieldColumn, fieldsIn } from '@app/blocks/data-grid/column';
import type { ReportedRange } from '@app/components/vts-trackhistory/vts-trackhistory.component';
import { isRecordList } from '@app/services/server/server';
import type { Position } from '@app/services/phone/position';

/** What the form of a report asks for, by the keys of the request. */
export interface ReportParameters {
  fromDate: string;
  fromTime: string;
  toDate: string;
  toTime: string;
  speed: string;
  condition: string;
  timeExceed: string;
  sensor: string;
  routetype: string;
  tripname: string;
}

export type FieldName = 'plateNo' | keyof ReportParameters;

/** What the map shows of a row: where something was, or the way from there to where it ended. */
export interface RowLocation {
  position?: Position;
  icon: string;
  route?: { vin?: string; plateNo: string; from: string; to: string; end?: Position };
}

/** Where vehicles go by their plates, and trips by their names. */
interface Books {
  vehicles(): Observable<string[] | null>;
  trips(plateNo: string): Observable<string[] | null>;
}

/** An answer with the columns that show it. */
export interface ReportData {
  rows: readonly object[];
  columns: readonly FieldColumn<object>[];
  /** What the report's own view is given, where that is more than the rows. */
  viewInputs?: Record<string, unknown>;
}

export interface Report {
  /** The login names the reports so. */
  menuName: string;
  title: string;
  /** Without `plateNo` the report is about the whole fleet, unless it was opened for one vehicle. */
  fields: readonly FieldName[];
  path: string;
  /** The last part of the result's address on phones. */
  route: string;
  /** Nothing for what is no answer to this report. */
  parse: (answer: unknown) => ReportData | undefined;
  /** Asks for days that are over. */
  isOfPast?: boolean;
  /** Offers the vehicles and trips of these books, all of them at first, in place of the live fleet. */
  books?: Type<Books>;
  /** Shows the rows in its own way, in place of a list. Its inputs are `rows`, unless the answer has others. */
  loadView?: () => Promise<Type<unknown>>;
  /** Offers its columns as a table too, where it looks otherwise. */
  offersTable?: true;
  pdf?: {
    name: string;
    /** Where they are others than those of the list. */
    columns?: readonly FieldColumn<object>[];
    omitsRow?: (row: object) => boolean;
  };
  /** Chosen rows are shown on a map, as far as it is known where they were. */
  locate?: (row: object) => RowLocation | undefined;
  /** What the track history is asked for, where rows offer it. */
  track?: (row: object) => ReportedRange;
  /** Where its rows are kept beside the answer. */
  rowsStorageKey?: 'studentReportsData';
  /** Keeps the answer in memory alone. */
  staysInMemory?: true;
}

/** The same with the fields of its rows, which are checked here. */
interface ReportDefinition<T extends object> extends Omit<Report, 'parse' | 'pdf' | 'locate' | 'track'> {
  columns: readonly FieldColumn<T>[] | ((rows: readonly T[]) => readonly FieldColumn<T>[]);
  /** Whether servers may write other rows, which are shown with all that they have. */
  allowsOtherFields?: true;
  /** What the list shows of each row beside what the server sent. */
  prepareRow?: (row: T) => T;
  pdf?: { name: string; columns?: readonly FieldColumn<T>[]; omitsRow?: (row: T) => boolean };
  locate?: (row: T) => RowLocation | undefined;
  track?: (row: T) => ReportedRange;
}

/** Where nothing is known of a vehicle, some answers hold an empty row. */
const isKnown = (row: object) => Object.keys(row).length > 0;

export function defineReport<T extends object>({ columns, allowsOtherFields, prepareRow, ...report }: ReportDefinition<T>): Report {
  const read = (answer: unknown) => {
    if (!isRecordList<T>(answer)) return undefined;
    const known = answer.filter(isKnown);
    const rows = prepareRow ? known.map(prepareRow) : known;
    const shown = typeof columns === 'function' ? columns(rows) : columns;
    if (allowsOtherFields) return { rows, columns: columnsIn(rows, shown) };
    return rows.every(row => shown.some(({ field }) => field in row)) ? { rows, columns: shown } : undefined;
  };
  return { ...report, read } as unknown as Report;
}

/** The known columns that any row has something for, and then one for each of its other fields. */
function columnsIn<T extends object>(rows: readonly T[], known: readonly FieldColumn<T>[]) {
  const fields = fieldsIn(rows);
  const others = fields.filter(field => !known.some(column => column.field === field));
  return [
    ...known.filter(({ field }) => fields.includes(field)),
    ...others.map((field): FieldColumn<T> => ({ field, title: field })),
  ];
}

/**
 * An answer that brings the names of its columns. The first two tell whom a row is about. Some servers write the rows as
 * lists of cells, others as records.
 */
export function parseWithHeader(answer: unknown): ReportData | undefined {
  const { header, data } = (answer ?? {}) as { header?: string[]; data?: unknown };
  if (!Array.isArray(header) || !Array.isArray(data)) return undefined;
  const rows = data.map((row: unknown) =>
    Array.isArray(row) ? Object.fromEntries(header.map((field, i) => [field, row[i]])) : row,
  );
  if (!isRecordList<Record<string, string>>(rows)) return undefined;
  const signs: Record<string, string> = { sent: '✓', notsent: '✗' };
  const column = (field: string, i: number): FieldColumn<Record<string, string>> => ({
    field,
    title: field,
    ...(i > 1 && { text: row => signs[row[field]] ?? row[field] }),
  });
  const known = rows.filter(isKnown);
  return { rows: known, columns: columnsIn(known, header.map(column)) as unknown as ReportData['columns'] };
}
