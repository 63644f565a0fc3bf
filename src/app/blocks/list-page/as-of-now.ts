import { Change, Column, EmptyCells, rowId, Key, rowName } from '../data-grid/column';

export interface Look<T> {
  key?: Key<T>;
  columns: readonly Column<T>[];
  empty: EmptyCells;
}

/** Finds chosen rows among those of now. A problem says what somebody else has done to them meanwhile. */
export function foundAgain<T extends object>(
  chosen: readonly T[],
  now: readonly T[],
  { ifUnchanged }: Change,
  { key, columns, empty }: Look<T>,
) {
  const present = new Set(now);
  if (chosen.every(row => present.has(row))) return { rows: chosen, problem: '' };
  // Some lists have no column that tells whether a card waits for its renewal, or was rejected.
  const whole = (row: T) => JSON.stringify(row);
  const nameOfRecord = (row: T) => rowId(row, key) ?? whole(row);
  const byName = new Map<unknown, T[]>();
  for (const row of now) {
    const name = nameOfRecord(row);
    byName.set(name, [...(byName.get(name) ?? []), row]);
  }
  const gone: T[] = [];
  const changed: T[] = [];
  const rows = chosen.flatMap(row => {
    const same = byName.get(nameOfRecord(row)) ?? [];
    const unchanged = same.find(each => whole(each) === whole(row));
    if (unchanged) return unchanged;
    // Of two with one number, nobody can tell which was meant.
    if (same.length === 1 && !ifUnchanged) return same;
    (same.length ? changed : gone).push(row);
    return [];
  });
  const named = (rows: T[]) => listOf(rows.map(row => rowName(row, columns, empty)));
  const lines = [
    gone.length && `${named(gone)} ${gone.length === 1 ? 'is' : 'are'} no longer in the list.`,
    changed.length && `${named(changed)} ${changed.length === 1 ? 'has' : 'have'} been changed in the meantime.`,
    (gone.length || changed.length) &&
      (ifUnchanged || chosen.length > 1) &&
      'Nothing was sent. Please check the updated list.',
  ];
  return { rows, problem: lines.filter(Boolean).join('\n') };
}

/** Nobody reads forty names. */
function listOf(names: string[]) {
  const [shown, others] = names.length > 4 ? [names.slice(0, 3), names.length - 3] : [names, 0];
  return others ? `${shown.join(', ')} and ${others} others` : shown.join(', ');
}
