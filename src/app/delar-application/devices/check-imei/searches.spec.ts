import { expect, it } from 'vitest';
import { findSearchMode, parseSearchResults } from './searches';

it.each([
  ['123456789012345', 'Company', 'Imei Number'],
  ['123456789012345', 'Mobile Number', 'Imei Number'],
  ['9000000011', 'Mobile Number', 'Mobile Number'],
  ['9000000011', 'Imei Number', undefined],
  ['900000001', 'Mobile Number', undefined],
  ['9000000011', 'Company', 'Company'],
] as const)('searches for the entry %s in the mode %s as %s', (entry, selectedMode, searchMode) => {
  expect(findSearchMode(entry, selectedMode)).toBe(searchMode);
});

it.each([
  [{ contact: '-' }, []],
  [{}, []],
  [{ companyId: null, contact: null }, []],
  [{ companyId: 'acme', contact: null, message: 'Success' }, [{ companyId: 'acme', contact: '9000000011' }]],
  [{ message: 'Try later' }, undefined],
])('reads from the response %j the customers %j', (response, expectedCustomers) => {
  const customers = parseSearchResults(response, '9000000011');
  if (expectedCustomers) expect(customers).toMatchObject(expectedCustomers);
  else expect(customers).toBeUndefined();
});
