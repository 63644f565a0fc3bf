import { Change, Column, EmptyCells, getRowId, RowKey, getRowName } from '../data-grid/column';

/** What we need to identify the rows of a list and to name them in messages. */
export interface RowNaming<T> {
  key?: RowKey<T>;
  columns: readonly Column<T>[];
  emptyCells: EmptyCells;
}

/**
 * Looks up the user's chosen rows in the reloaded list. Leaves out rows that are no longer in the list. Also leaves out
 * changed rows if `cancelIfRowsChanged` is set or it's unclear which one the user chose. `problem` tells the user what
 * happened to the missing rows. It's empty if we found them all.
 */
export function findLatestRows<T extends object>(
  chosenRows: readonly T[],
  latestRows: readonly T[],
  { cancelIfRowsChanged }: Change,
  { key, columns, emptyCells }: RowNaming<T>,
) {
  const latestRowSet = new Set(latestRows);
  const areRowsUpToDate = chosenRows.every(row => latestRowSet.has(row));
  if (areRowsUpToDate) return { rows: chosenRows, problem: '' };

  const { rows, removedRows, changedRows } = matchRows(chosenRows, latestRows, {
    key,
    skipChangedRows: cancelIfRowsChanged,
  });
  const getNames = (missingRows: readonly T[]) => missingRows.map(row => getRowName(row, columns, emptyCells));
  const problems = describeMissingRows(getNames(removedRows), getNames(changedRows));
  // If the user chose a single row, it's already clear that nothing was sent. For payments and decisions
  // (`cancelIfRowsChanged`), we say so anyway.
  const mustExplainCancellation = cancelIfRowsChanged || chosenRows.length > 1;
  if (problems.length && mustExplainCancellation) problems.push('Nothing was sent. Please check the updated list.');
  return { rows, problem: problems.join('\n') };
}

interface MatchOptions<T> {
  key?: RowKey<T>;
  /** Whether to leave out rows that have changed, and not just those that were removed. */
  skipChangedRows?: boolean;
}

/**
 * Finds the latest versions of the chosen rows in the reloaded list. Removed rows are returned separately, and so are
 * changed ones if `skipChangedRows` is set or it's unclear which row the user chose.
 */
function matchRows<T extends object>(
  chosenRows: readonly T[],
  latestRows: readonly T[],
  { key, skipChangedRows }: MatchOptions<T>,
) {
  // Compare whole records, because an important change, such as a pending renewal, may not show up in any column.
  const serialize = (row: T) => JSON.stringify(row);
  const identify = (row: T) => getRowId(row, key) ?? serialize(row);
  const latestRowsById = groupRows(latestRows, identify);

  const rows: T[] = [];
  const removedRows: T[] = [];
  const changedRows: T[] = [];
  for (const chosenRow of chosenRows) {
    const candidates = latestRowsById.get(identify(chosenRow)) ?? [];
    const unchangedRow = candidates.find(candidate => serialize(candidate) === serialize(chosenRow));
    // If several rows have the same key and all of them have changed, we can't tell which one the user chose.
    const onlyCandidate = candidates.length === 1 ? candidates[0] : undefined;
    const latestRow = skipChangedRows ? unchangedRow : (unchangedRow ?? onlyCandidate);
    if (latestRow) rows.push(latestRow);
    else if (candidates.length) changedRows.push(chosenRow);
    else removedRows.push(chosenRow);
  }
  return { rows, removedRows, changedRows };
}

function groupRows<T>(rows: readonly T[], identify: (row: T) => string) {
  const rowsById = new Map<string, T[]>();
  for (const row of rows) {
    const id = identify(row);
    rowsById.set(id, [...(rowsById.get(id) ?? []), row]);
  }
  return rowsById;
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

/**
 * Joins up to four names, e.g. "A, B, C, D". With more than four, we only name the first three: "A, B, C and 2 others".
 */
function joinShortened(names: string[]) {
  if (names.length <= 4) return names.join(', ');
  return `${names.slice(0, 3).join(', ')} and ${names.length - 3} others`;
}
