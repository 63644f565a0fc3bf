import { expect, it } from 'vitest';
import { getColor } from './urgency';

it('colours what is left until a maintenance by its urgency', () => {
  expect(['-5', '0', '299', '1,300', '--'].map(getColor)).toEqual(['red', 'orange', 'orange', 'green', 'black']);
});
