import { Type } from '@angular/core';
import type { Observable } from 'rxjs';
import { FieldColumn, getFieldNames } from '@app/blocks/data-grid/column';
import type { ReportedRange } from '@app/components/vts-trackhistory/vts-trackhistory.component';
import { isRecordList } from '@app/services/server/server';
import type { Position } from '@app/services/phone/position';

/** Values of a report's form. The names are the keys of the request. */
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
  /** Icon of the marker at the start. */
  icon: string;
  /** Vehicle and times whose track is loaded. Without an `endPosition`, the last marker is at the end of the track. */
  route?: { vin?: string; plateNo: string; from: string; to: string; endPosition?: Position };
}

/** Loads the vehicles and trips that a haulier has recorded. Some of the vehicles may not be in the live fleet. */
interface HaulierRecords {
  loadPlateNumbers(): Observable<string[] | null>;
  loadTripNames(plateNo: string): Observable<string[] | null>;
}

/** Parsed response to a report request. */
export interface ReportData {
  rows: readonly object[];
  columns: readonly FieldColumn<object>[];
  /** Inputs of the report's own view. By default, it gets the `rows`. */
  viewInputs?: Record<string, unknown>;
}

export interface Report {
  /** Name of the report in the menu that the login sends. */
  menuName: string;
  title: string;
  /**
   * Fields of the form. Without `plateNo`, the report is about the whole fleet, unless it was opened for one vehicle.
   */
  fields: readonly FieldName[];
  path: string;
  /** Last part of the result page's URL on phones. */
  route: string;
  /** Returns `undefined` if the response is not a result of this report. */
  parse: (response: unknown) => ReportData | undefined;
  /** Whether the report covers only past days, not today. */
  coversPastDaysOnly?: boolean;
  /**
   * Service that loads the vehicles and trips to choose from. By default, the live fleet is used. With a service, "All"
   * vehicles are preselected.
   */
  haulierRecords?: Type<HaulierRecords>;
  /** Loads the component that shows the result. Without it, the rows are shown as a list. */
  loadView?: () => Promise<Type<unknown>>;
  /** Whether users can switch from the report's own view, or from the cards on phones, to a table. */
  offersTable?: true;
  pdf?: {
    name: string;
    /** Default: the columns of the list. */
    columns?: readonly FieldColumn<object>[];
    omitsRow?: (row: object) => boolean;
  };
  /** Returns what the map shows when the user selects a row. Without it, there is no map. */
  getMapLocation?: (row: object) => RowLocation | undefined;
  /** Returns the vehicle and times for the button "Track history" of a row. Without it, there is no such button. */
  getTrackRange?: (row: object) => ReportedRange;
  /** Key in the browser's storage under which the rows are stored, in addition to the whole response. */
  rowsStorageKey?: 'studentReportsData';
  /** Whether the response is kept in memory only, not in the browser's storage. */
  staysInMemory?: true;
}

/** A report whose rows have a known type, so that the compiler checks the fields of the columns. */
interface ReportDefinition<T extends object> extends Omit<
  Report,
  'parse' | 'pdf' | 'getMapLocation' | 'getTrackRange'
> {
  columns: readonly FieldColumn<T>[] | ((rows: readonly T[]) => readonly FieldColumn<T>[]);
  /**
   * Whether servers may send other fields than those of the `columns`. Each additional field gets a column of its own.
   */
  hasVaryingFields?: true;
  /** Adds fields that the server doesn't send. */
  prepareRow?: (row: T) => T;
  pdf?: { name: string; columns?: readonly FieldColumn<T>[]; omitsRow?: (row: T) => boolean };
  getMapLocation?: (row: T) => RowLocation | undefined;
  getTrackRange?: (row: T) => ReportedRange;
}

/** Whether a record has data. For a vehicle without data, servers may send an empty record, which is left out. */
const hasFields = (row: object) => Object.keys(row).length > 0;

/** Defines a report whose response is a list of records. */
export function defineReport<T extends object>(definition: ReportDefinition<T>): Report {
  const report = { ...definition, parse: (response: unknown) => parseRows(response, definition) };
  // Give up the type of the rows, so that reports with different rows fit into one list.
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
  // Records without any field of the columns belong to another report, or to a refusal.
  if (!doRowsMatchColumns) return undefined;
  return { rows, columns: toUntypedColumns(knownColumns) };
}

/** Gives up the type of the rows, so that reports with different rows fit into one list. */
export const toUntypedColumns = <T extends object>(columns: readonly FieldColumn<T>[]) =>
  columns as unknown as readonly FieldColumn<object>[];

/** Returns the known columns that at least one row has a value for, and a column for each other field of the rows. */
function findUsedColumns<T extends object>(rows: readonly T[], knownColumns: readonly FieldColumn<T>[]) {
  const fields = getFieldNames(rows);
  const otherFields = fields.filter(field => !knownColumns.some(column => column.field === field));
  return [
    ...knownColumns.filter(({ field }) => fields.includes(field)),
    ...otherFields.map((field): FieldColumn<T> => ({ field, title: field })),
  ];
}

/**
 * Parses a response that names its own columns in `header`. Most columns contain "sent" or "notsent", which is shown as
 * a symbol.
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

/** The first two columns identify the row, for example by a name. They contain no status. */
const identifierColumnCount = 2;
const statusSymbols: Record<string, string> = { sent: '✓', notsent: '✗' };
