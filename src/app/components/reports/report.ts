import { Type } from '@angular/core';
import type { Observable } from 'rxjs';
import { FieldColumn, getFieldNames } from '@app/blocks/data-grid/column';
import type { ReportedRange } from '@app/components/vts-trackhistory/vts-trackhistory.component';
import { isRecordList } from '@app/services/server/server';
import type { Position } from '@app/services/phone/position';

/** Values of a report form. The property names match the keys in the request. */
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

/** What the map shows for a row: a position, a route, or a position and the route that starts there. */
export interface RowLocation {
  position?: Position;
  /** Name of the icon for the start marker. */
  icon: string;
  /**
   * The vehicle and time range to load the track for. If there's no `endPosition`, the end marker goes at the end of
   * the track.
   */
  route?: { vin?: string; plateNo: string; from: string; to: string; endPosition?: Position };
}

/** Loads the vehicles and trips in a haulier's records, which may include vehicles that aren't in the live fleet. */
interface HaulierRecords {
  loadPlateNumbers(): Observable<string[] | null>;
  loadTripNames(plateNo: string): Observable<string[] | null>;
}

/** Parsed response to a report request. */
export interface ReportData {
  rows: readonly object[];
  columns: readonly FieldColumn<object>[];
  /** Inputs for the report's custom view. By default, the view just gets the `rows`. */
  viewInputs?: Record<string, unknown>;
}

export interface Report {
  /** The report's name in the user's menu, which the server sends at login. */
  menuName: string;
  title: string;
  /**
   * Fields in the form. If `plateNo` isn't one of them, we request the report for the whole fleet, unless the form was
   * opened for a single vehicle.
   */
  fields: readonly FieldName[];
  path: string;
  /** Last part of the result page's URL on phones. */
  route: string;
  /** Returns `undefined` if the response isn't a valid result for this report. */
  parse: (response: unknown) => ReportData | undefined;
  /** Whether the report covers only past days, not today. */
  coversPastDaysOnly?: boolean;
  /**
   * Service that loads the vehicles and trips to choose from, with "All" vehicles preselected. By default, the form
   * offers the live fleet. Ignored if the form was opened for a single vehicle.
   */
  haulierRecords?: Type<HaulierRecords>;
  /** Lazy-loads a custom view for the result. By default, we show the rows as a list. */
  loadView?: () => Promise<Type<unknown>>;
  /** Whether users can switch to a table, either from the report's custom view or, on phones, from the cards. */
  offersTable?: true;
  pdf?: {
    name: string;
    /** Defaults to `ReportData.columns`. */
    columns?: readonly FieldColumn<object>[];
    omitsRow?: (row: object) => boolean;
  };
  /** Returns what to show on the map when the user selects a row. Leave it out for reports without a map. */
  getMapLocation?: (row: object) => RowLocation | undefined;
  /**
   * Returns the vehicle and time range to show when the user clicks "Track history" for the selected row. Leave it out
   * to hide the button.
   */
  getTrackRange?: (row: object) => ReportedRange;
  /** If set, we store the rows under this key in the browser's storage, in addition to the full response. */
  rowsStorageKey?: 'studentReportsData';
  /** Keeps the response in memory instead of the browser's storage, so it's lost after a reload. */
  staysInMemory?: true;
}

/** A report definition with typed rows, so that the compiler can check the column fields. */
interface ReportDefinition<T extends object> extends Omit<
  Report,
  'parse' | 'pdf' | 'getMapLocation' | 'getTrackRange'
> {
  columns: readonly FieldColumn<T>[] | ((rows: readonly T[]) => readonly FieldColumn<T>[]);
  /** Whether to show every field that the server sends. Fields that aren't in `columns` get a column of their own. */
  hasVaryingFields?: true;
  /** Adds derived fields that the server doesn't send. */
  prepareRow?: (row: T) => T;
  pdf?: { name: string; columns?: readonly FieldColumn<T>[]; omitsRow?: (row: T) => boolean };
  getMapLocation?: (row: T) => RowLocation | undefined;
  getTrackRange?: (row: T) => ReportedRange;
}

/** Servers may send empty records for vehicles without data, so we filter those out. */
const hasFields = (row: object) => Object.keys(row).length > 0;

/** Defines a report whose response is a list of records. */
export function defineReport<T extends object>(definition: ReportDefinition<T>): Report {
  const report = { ...definition, parse: (response: unknown) => parseRows(response, definition) };
  // Erase the row type, so that reports with different rows fit into one list.
  return report as unknown as Report;
}

function parseRows<T extends object>(
  response: unknown,
  { columns, hasVaryingFields, prepareRow }: ReportDefinition<T>,
): ReportData | undefined {
  if (!isRecordList<T>(response)) return undefined;
  const receivedRows = response.filter(hasFields);
  const rows = prepareRow ? receivedRows.map(prepareRow) : receivedRows;
  const knownColumns = typeof columns === 'function' ? columns(rows) : columns;
  if (hasVaryingFields) return { rows, columns: toUntypedColumns(findUsedColumns(rows, knownColumns)) };

  const doRowsMatchColumns = rows.every(row => knownColumns.some(({ field }) => field in row));
  // If a row has none of the expected fields, the response is for a different report, or the server has refused the
  // request.
  if (!doRowsMatchColumns) return undefined;
  return { rows, columns: toUntypedColumns(knownColumns) };
}

/** Erases the row type, so that reports with different rows fit into one list. */
export const toUntypedColumns = <T extends object>(columns: readonly FieldColumn<T>[]) =>
  columns as unknown as readonly FieldColumn<object>[];

/**
 * Returns the known columns whose field occurs in at least one row, plus a column for every other field in the rows.
 */
function findUsedColumns<T extends object>(rows: readonly T[], knownColumns: readonly FieldColumn<T>[]) {
  const fields = getFieldNames(rows);
  const otherFields = fields.filter(field => !knownColumns.some(column => column.field === field));
  return [
    ...knownColumns.filter(({ field }) => fields.includes(field)),
    ...otherFields.map((field): FieldColumn<T> => ({ field, title: field })),
  ];
}

/**
 * Parses a response that names its own columns in `header`. We show the values "sent" and "notsent" as symbols, except
 * in the first two columns.
 */
export function parseWithHeader(response: unknown): ReportData | undefined {
  const { header, data } = (response ?? {}) as { header?: string[]; data?: unknown };
  if (!Array.isArray(header) || !Array.isArray(data)) return undefined;

  // Some servers send each row as a list of cells, others as a record.
  const toRecord = (row: unknown): unknown =>
    Array.isArray(row) ? Object.fromEntries(header.map((field, i) => [field, row[i]])) : row;
  const records = data.map(toRecord);
  if (!isRecordList<Record<string, string>>(records)) return undefined;

  const rows = records.filter(hasFields);
  const columns = header.map((field, i): FieldColumn<Record<string, string>> => {
    const isIdentifier = i < identifierColumnCount;
    return isIdentifier
      ? { field, title: field }
      : { field, title: field, text: row => statusSymbols[row[field]] ?? row[field] };
  });
  return { rows, columns: toUntypedColumns(findUsedColumns(rows, columns)) };
}

/**
 * The first two columns identify the row, for example by name, so we never replace their values with status symbols.
 */
const identifierColumnCount = 2;
const statusSymbols: Record<string, string> = { sent: '✓', notsent: '✗' };
