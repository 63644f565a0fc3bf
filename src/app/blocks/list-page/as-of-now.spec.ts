import { expect, it } from 'vitest';
import { Change, dashes } from '../data-grid/column';
import { foundAgain } from './as-of-now';

interface Card {
  no?: string | null;
  status: string;
  /** No column shows it. */
  waits?: string;
}

const look = {
  key: 'no',
  columns: [
    { field: 'no', title: 'No' },
    { field: 'status', title: 'Status' },
  ],
  empty: dashes,
} as const;
const cards = (text: string) =>
  text.split(', ').map((card): Card => {
    const [no, status, waits] = card.split(' ');
    return { no: no.replace('?', ''), status, waits };
  });
const nothingSent = 'Nothing was sent. Please check the updated list.';
const changed = `A has been changed in the meantime.\n${nothingSent}`;

it.each<[string, Change, string, string, string, string]>([
  ['what is the same', { ifUnchanged: true }, 'A open', 'B open, A open', 'A open', ''],
  ['what has changed, to edit it', { edits: true }, 'A open', 'A closed', 'A closed', ''],
  [
    'not what has changed, to decide on it',
    { ifUnchanged: true },
    'A open, B open',
    'A closed, B open',
    'B open',
    changed,
  ],
  ['not what waits already, though no column tells', { ifUnchanged: true }, 'A open', 'A open waits', '', changed],
  ['not what is gone', { edits: true }, 'A open', 'B open', '', 'A is no longer in the list.'],
  [
    'what is left of several',
    { edits: true },
    'A open, B open',
    'B open',
    'B open',
    `A is no longer in the list.\n${nothingSent}`,
  ],
  ['the right one of a number that stands there twice', { edits: true }, 'A late', 'A open, A late', 'A late', ''],
  [
    'neither of two when nobody can tell which it was',
    { edits: true },
    'A late',
    'A open, A closed',
    '',
    'A has been changed in the meantime.',
  ],
  ['what has no number by what it shows', { edits: true }, '? late', '? open, ? late', ' late', ''],
  [
    'many',
    { edits: true },
    'A x, B x, C x, D x, E x',
    'F x',
    '',
    `A, B, C and 2 others are no longer in the list.\n${nothingSent}`,
  ],
])('finds %s', (_, change, chosen, now, rows, problem) => {
  const found = foundAgain(cards(chosen), cards(now), change, look);
  expect(found.rows.map(({ no, status }) => `${no} ${status}`).join(', ')).toBe(rows);
  expect(found.problem).toBe(problem);
});
