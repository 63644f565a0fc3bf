import { expect, it } from 'vitest';
import { getColor } from './urgency';

it('the hours until a maintenance are coloured by urgency', () => {
  expect(['-5', '0', '299', '1,300', '--'].map(getColor)).toEqual(['red', 'orange', 'orange', 'green', 'black']);
});
