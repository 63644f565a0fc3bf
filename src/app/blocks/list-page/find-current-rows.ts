import { Change, Column, EmptyCells, getRowId, RowKey, rowName } from '../data-grid/column';

/** What identifies the rows of a list, and names them in messages. */
export interface RowNaming<T> {
  key?: RowKey<T>;
  columns: readonly Column<T>[];
  emptyCells: EmptyCells;
}

/**
 * Finds the rows that the user has chosen in the reloaded list. Rows that other users have removed are left out, and with
 * `requiresUnchangedRows` also those that have changed. `problem` describes them for the user; it is empty if all rows were found.
 */
export function findLatestRows<T extends object>(
  chosenRows: readonly T[],
  currentRows: readonly T[],
  { requiresUnchangedRows }: Change,
  { key, columns, emptyCells }: RowNaming<T>,
) {
  const currentRowSet = new Set(currentRows);
  if (chosenRows.every(row => currentRowSet.has(row))) return { rows: chosenRows, problem: '' };

  // Compare whole records, because important changes may not be in any column, such as a pending renewal.
  const serialize = (row: T) => JSON.stringify(row);
  const identify = (row: T) => getRowId(row, key) ?? serialize(row);
  const currentRowsById = new Map<string, T[]>();
  for (const row of currentRows) {
    const id = identify(row);
    currentRowsById.set(id, [...(currentRowsById.get(id) ?? []), row]);
  }

  const removedRows: T[] = [];
  const changedRows: T[] = [];
  const rows = chosenRows.flatMap(row => {
    const candidates = currentRowsById.get(identify(row)) ?? [];
    const unchangedRow = candidates.find(candidate => serialize(candidate) === serialize(row));
    if (unchangedRow) return unchangedRow;
    // If several changed rows have the same key, it is unclear which one the user has chosen.
    if (candidates.length === 1 && !requiresUnchangedRows) return candidates;
    if (candidates.length) changedRows.push(row);
    else removedRows.push(row);
    return [];
  });

  const getNames = (rows: T[]) => rows.map(row => rowName(row, columns, emptyCells));
  const lines = describeMissingRows(getNames(removedRows), getNames(changedRows));
  if (lines.length && (requiresUnchangedRows || chosenRows.length > 1))
    lines.push('Nothing was sent. Please check the updated list.');
  return { rows, problem: lines.join('\n') };
}

function describeMissingRows(removedNames: string[], changedNames: string[]) {
  const lines: string[] = [];
  if (removedNames.length)
    lines.push(`${joinShortened(removedNames)} ${removedNames.length === 1 ? 'is' : 'are'} no longer in the list.`);
  if (changedNames.length)
    lines.push(
      `${joinShortened(changedNames)} ${changedNames.length === 1 ? 'has' : 'have'} been changed in the meantime.`,
    );
  return lines;
}

/** Joins up to four names: "A, B, C, D". Of more, only the first three are named: "A, B, C and 2 others". */
function joinShortened(names: string[]) {
  if (names.length <= 4) return names.join(', ');
  return `${names.slice(0, 3).join(', ')} and ${names.length - 3} others`;
}
