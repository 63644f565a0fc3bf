/** A column that shows a field of the record. A field that the record does not have does not compile. */
export interface FieldColumn<T> {
  field: keyof T & string;
  title: string;
  /** The least that it takes. Room that is left goes to the columns without one, or to all in proportion. */
  width?: number;
  /** The heading that this column stands under, together with its neighbours of the same group. */
  group?: string;
  /** What is shown instead of the value: a masked number, an amount in words. */
  text?: (row: T) => string;
  /** What an empty cell shows, where the grid's own rule does not fit. */
  empty?: string;
  colours?: (row: T) => CellColours | undefined;
  /** The address of a picture that stands before the text. */
  picture?: (row: T) => string;
  /** What the column is sorted by, where that is not the text. */
  order?: (row: T) => string | number;
  /** What a click on the cell does, beside choosing its row. */
  press?: (row: T) => void;
  /** Shows long text whole, on several lines. */
  lines?: boolean;
}

/** A column of buttons, each acting on the row it stands in. */
export interface ButtonColumn<T> {
  button: string;
  title?: string;
  width?: number;
  press: (row: T) => void;
}

export interface CellColours {
  background: string;
  ink: string;
}

export type Column<T> = FieldColumn<T> | ButtonColumn<T>;

/** What an empty cell shows, and which values count as empty beside the missing ones. */
export interface EmptyCells {
  text: string;
  also?: readonly unknown[];
}

/** Addresses and numbers arrive as a lone comma when neither part is known. */
export const dashes: EmptyCells = { text: '---', also: [','] };

export const isField = <T>(column: Column<T>): column is FieldColumn<T> => 'field' in column;

export function cellText<T>(column: FieldColumn<T>, row: T, empty: EmptyCells) {
  const value: unknown = row[column.field];
  if (value === undefined || value === null || value === '' || empty.also?.includes(value))
    return column.empty ?? empty.text;
  return column.text ? column.text(row) : typeof value === 'object' ? JSON.stringify(value) : String(value);
}
