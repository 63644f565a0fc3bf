import { expect, it } from 'vitest';
import { factsOf } from './record-facts';

it('tells all texts and numbers of a record in words, but no passwords or messages', () => {
  const record = {
    imei: '1',
    plateNo: 'KA01',
    registrationNo: 'KA02',
    lockstatus: 0,
    userPassword: 'secret',
    pwd: 'x',
    message: 'Success',
  };
  expect(factsOf({ ...record, users: [], isActive: true, model: null }, '1')).toEqual([
    { label: 'Plate', text: 'KA01' },
    { label: 'Registration no', text: 'KA02' },
    { label: 'Lockstatus', text: '0' },
  ]);
});
