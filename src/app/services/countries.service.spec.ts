import { expect, it } from 'vitest';
import { countryName } from './countries.service';

it.each([
  ['India', 'India'],
  ['SAUDI ARABIA', 'Saudi Arabia'],
  ['SA', 'Saudi Arabia'],
  ['in', 'India'],
  ['Norway', 'Norway'],
  ['', ''],
])('the country "%s" has its code as "%s"', (written, name) => {
  expect(countryName(written, { India: 'IN', 'Saudi Arabia': 'SA' })).toBe(name);
});
