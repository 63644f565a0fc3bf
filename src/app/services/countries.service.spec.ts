import { expect, it } from 'vitest';
import { countryName } from './countries.service';

it.each([
  ['India', 'India'],
  ['SAUDI ARABIA', 'Saudi Arabia'],
  ['SA', 'Saudi Arabia'],
  ['in', 'India'],
  ['Norway', 'Norway'],
  ['', ''],
])('the country "%s" is found as "%s"', (nameOrCode, name) => {
  expect(countryName(nameOrCode, { India: 'IN', 'Saudi Arabia': 'SA' })).toBe(name);
});
