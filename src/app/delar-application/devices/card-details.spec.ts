import { expect, it } from 'vitest';
import { toCardDetails } from './card-details';

it('lists all strings and numbers of a record with labels, but no passwords or messages', () => {
  const record = {
    imei: '1',
    plateNo: 'KA01',
    registrationNo: 'KA02',
    lockstatus: 0,
    userPassword: 'secret',
    pwd: 'x',
    message: 'Success',
  };
  expect(toCardDetails({ ...record, users: [], isActive: true, model: null }, '1')).toEqual([
    { label: 'Plate', text: 'KA01' },
    { label: 'Registration no', text: 'KA02' },
    { label: 'Lockstatus', text: '0' },
  ]);
});
