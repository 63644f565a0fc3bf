import { expect, it } from 'vitest';
import { findRowColours } from './row-colours';

it.each([
  ['red', '', '#b3403c'],
  ['red', 'Replaced', '#2f7a50'],
  [null, 'Replaced', '#2f7a50'],
  [null, '', undefined],
  ['pink' as never, '', undefined],
] as const)('paints a row that is %o and %o', (rowcolor, replaced, background) =>
  expect(findRowColours({ rowcolor, replaced })?.background).toBe(background),
);
