import { describe, expect, it } from 'vitest';
import { getUserExpiryDate } from '../../shared/companies/company-records';
import { findCheckError, findCompanyError, buildNewVehicle, emptyCustomer, emptyVehicle } from './vehicle-records';

const own = 'Company Name Already Available';
const imei = 'ImeiNo Already Exist';
const sim = 'SimNo Already Exist';
const noSim = 'SimNo Not Available';
const both = 'SimNo Already Exist and ImeiNo Already Exist';
const others = 'Company Name is used by Another Person';

describe('the check of company, IMEI and SIM', () => {
  it.each([
    ['Ok', false, false, undefined],
    [['Ok'], false, true, undefined],
    [[own, 'Ok'], true, false, undefined],
    [[own, 'Ok'], false, false, others],
    [[imei, 'Ok'], true, false, imei],
    [[sim, 'Ok'], true, false, sim],
    [[own, imei, sim], true, false, both],
    [[own, sim, 'Ok'], true, false, both],
    [[own, imei, 'Ok'], true, false, 'Company Name Already Available and ImeiNo Already Exist'],
    [[noSim, 'Ok'], false, false, 'Sim No / Serial No Invalid or SimNo Not Available'],
    [[noSim, 'Ok'], false, true, 'SimNo Not Available/SerialNo Not Available'],
    [[own, noSim], true, false, noSim],
    [undefined, false, false, others],
    [['?'], false, true, 'check the given details'],
  ])('%o, own company %o, known device %o', (message, isOwn, isInStock, problem) => {
    expect(findCheckError(message, isOwn, isInStock)).toBe(problem);
  });
});

it('a new company needs everything, in a good form', () => {
  const good = {
    ...emptyCustomer,
    password: 'secret',
    contact: '9000000077',
    email: 'a@b',
    address1: '4 Mill Lane',
    city: 'Ooty',
  };
  expect(findCompanyError(good)).toBeUndefined();
  expect(findCompanyError({ ...good, password: '' })).toContain('Avoid empty Fields');
  expect(findCompanyError(good, false)).toContain('Avoid empty Fields');
  for (const wrong of [{ contact: '900000007' }, { city: 'O' }, { password: 'se cret' }, { email: 'a@' }]) {
    expect(findCompanyError({ ...good, ...wrong })).toContain('Contact Number should be 10 digits');
  }
});

it.each([
  [new Date(2024, 9, 5), '2025-10-4'],
  [new Date(2024, 2, 1), '2025-2-28'],
  [new Date(2024, 1, 29), '2025-2-28'],
  [new Date(2025, 0, 1), '2025-12-31'],
])('a year from %o ends the day before', (today, expiry) => {
  expect(getUserExpiryDate(today)).toBe(expiry);
});

it('a vehicle names the fleet managers who are not to see it', () => {
  const kind = { heading: '', categories: [], isCreation: false, noProvider: '' };
  const customer = { ...emptyCustomer, companyName: 'acme' };
  const record = buildNewVehicle(customer, emptyVehicle, 'acme100', kind, ['NoFleet', 'ops1', 'acme']);
  expect(record).toMatchObject({ fleetUser: 'acme-ca,acme', emailId: 'ops1' });
  expect(record.odometer).toBeUndefined();
});
