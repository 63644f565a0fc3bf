import { FieldColumn } from '@app/blocks/data-grid/column';

/** Some amounts come as "0.0", which says no more than "0". */
export const plainZeros = <T>(columns: readonly FieldColumn<T>[]) =>
  columns.map((column): FieldColumn<T> => ({
    ...column,
    text: row => (row[column.field] === '0.0' ? '0' : String(row[column.field])),
  }));
