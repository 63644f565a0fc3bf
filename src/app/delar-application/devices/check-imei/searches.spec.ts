import { expect, it } from 'vitest';
import { foundIn, searchFor } from './searches';

it.each([
  ['123456789012345', 'Company', 'Imei Number'],
  ['123456789012345', 'Mobile Number', 'Imei Number'],
  ['9000000011', 'Mobile Number', 'Mobile Number'],
  ['9000000011', 'Imei Number', undefined],
  ['900000001', 'Mobile Number', undefined],
  ['9000000011', 'Company', 'Company'],
] as const)('takes %s in the mode %s for %s', (entry, mode, search) => {
  expect(searchFor(entry, mode)).toBe(search);
});

it.each([
  [{ contact: '-' }, []],
  [{}, []],
  [{ companyId: null, contact: null }, []],
  [{ companyId: 'acme', contact: null, message: 'Success' }, [{ companyId: 'acme', contact: '9000000011' }]],
  [{ message: 'Try later' }, undefined],
])('finds in %j the customers %j', (answer, found) => {
  const customers = foundIn(answer, '9000000011');
  if (found) expect(customers).toMatchObject(found);
  else expect(customers).toBeUndefined();
});
