import { isKnown } from '@app/services/known';
import { cellText, Change, Column, EmptyCells, isField, nameOf } from '../data-grid/column';
import type { Table } from './table';

interface Look<T> {
  key: Table<T & object>['key'];
  columns: readonly Column<T>[];
  empty: EmptyCells;
}

/** Rows that were chosen in a former list, found again in the one that has come since. */
export interface Found<T> {
  rows: readonly T[];
  /** Why nothing may be done with them. */
  problem?: string;
}

/** Finds chosen rows among those of now, and tells what somebody else has done to them meanwhile. */
export function foundAgain<T extends object>(
  chosen: readonly T[],
  now: readonly T[],
  { decides }: Change,
  { key, columns, empty }: Look<T>,
): Found<T> {
  const present = new Set(now);
  if (chosen.every(row => present.has(row))) return { rows: chosen };
  const shown = (row: T) => JSON.stringify(columns.filter(isField).map(column => cellText(column, row, empty)));
  // Some lists have no column that tells whether a card waits for its renewal, or was rejected.
  const told = decides ? (row: T) => JSON.stringify(row) : shown;
  const nameOfRecord = (row: T) => {
    const name = typeof key === 'function' ? key(row) : key && row[key];
    return isKnown(name) ? String(name) : shown(row);
  };
  const byName = new Map<unknown, T[]>();
  for (const row of now) {
    const name = nameOfRecord(row);
    byName.set(name, [...(byName.get(name) ?? []), row]);
  }
  const gone: T[] = [];
  const changed: T[] = [];
  const rows = chosen.flatMap(row => {
    const same = byName.get(nameOfRecord(row)) ?? [];
    const unchanged = same.find(each => told(each) === told(row));
    if (!same.length) gone.push(row);
    else if (!unchanged && decides) changed.push(row);
    return unchanged ?? (decides ? [] : same.slice(0, 1));
  });
  const named = (rows: T[]) => listOf(rows.map(row => nameOf(row, columns, empty)));
  const lines = [
    gone.length && `${named(gone)} ${gone.length === 1 ? 'is' : 'are'} no longer in the list.`,
    changed.length && `Somebody has changed ${named(changed)}.`,
  ].filter(Boolean);
  return { rows, problem: lines.length ? [...lines, 'Please look at the new list.'].join('\n') : undefined };
}

/** Nobody reads forty names. */
function listOf(names: string[]) {
  const [shown, others] = names.length > 4 ? [names.slice(0, 3), names.length - 3] : [names, 0];
  return others ? `${shown.join(', ')} and ${others} others` : shown.join(', ');
}
