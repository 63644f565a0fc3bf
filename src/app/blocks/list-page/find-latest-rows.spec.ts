import { expect, it } from 'vitest';
import { Change, dashes } from '../data-grid/column';
import { findLatestRows } from './find-latest-rows';

interface Card {
  no?: string | null;
  status: string;
  /** Not shown in any column. */
  pending?: string;
}

const naming = {
  key: 'no',
  columns: [
    { field: 'no', title: 'No' },
    { field: 'status', title: 'Status' },
  ],
  emptyCells: dashes,
} as const;

/** Parses text like "A open, ? late" into cards. A question mark stands for a missing card number. */
const parseCards = (text: string) =>
  text.split(', ').map((card): Card => {
    const [no, status, pending] = card.split(' ');
    return { no: no.replace('?', ''), status, pending };
  });
const nothingSent = 'Nothing was sent. Please check the updated list.';
const changedMessage = `A has been changed in the meantime.\n${nothingSent}`;

it.each<[string, Change, string, string, string, string]>([
  // Test name, options of the action, chosen rows, rows after the reload, rows we expect to find, and expected message.
  ['unchanged rows are found', { cancelIfRowsChanged: true }, 'A open', 'B open, A open', 'A open', ''],
  ['changed rows are found if they are edited', { refreshRowsFirst: true }, 'A open', 'A closed', 'A closed', ''],
  [
    'changed rows are left out if they must be unchanged',
    { cancelIfRowsChanged: true },
    'A open, B open',
    'A closed, B open',
    'B open',
    changedMessage,
  ],
  [
    'rows are left out after a change that no column shows',
    { cancelIfRowsChanged: true },
    'A open',
    'A open pending',
    '',
    changedMessage,
  ],
  ['a removed row is left out', { refreshRowsFirst: true }, 'A open', 'B open', '', 'A is no longer in the list.'],
  [
    'the remaining ones of several rows are found',
    { refreshRowsFirst: true },
    'A open, B open',
    'B open',
    'B open',
    `A is no longer in the list.\n${nothingSent}`,
  ],
  [
    'the unchanged one of two rows with the same key is found',
    { refreshRowsFirst: true },
    'A late',
    'A open, A late',
    'A late',
    '',
  ],
  [
    'changed rows with the same key are left out',
    { refreshRowsFirst: true },
    'A late',
    'A open, A closed',
    '',
    'A has been changed in the meantime.',
  ],
  ['a row without a key is found by its content', { refreshRowsFirst: true }, '? late', '? open, ? late', ' late', ''],
  [
    'a message names only some of many rows',
    { refreshRowsFirst: true },
    'A x, B x, C x, D x, E x',
    'F x',
    '',
    `A, B, C and 2 others are no longer in the list.\n${nothingSent}`,
  ],
])('after a reload, %s', (_, change, chosenRows, currentRows, expectedRows, expectedProblem) => {
  const { rows, problem } = findLatestRows(parseCards(chosenRows), parseCards(currentRows), change, naming);
  expect(rows.map(({ no, status }) => `${no} ${status}`).join(', ')).toBe(expectedRows);
  expect(problem).toBe(expectedProblem);
});
