import { describe, expect, it } from 'vitest';
import { getUserExpiryDate } from '../../shared/companies/company-records';
import {
  buildNewVehicle,
  emptyCustomer,
  emptyVehicle,
  findCompanyError,
  findCompanyId,
  findRegistrationError,
} from './vehicle-records';

const companyExists = 'Company Name Already Available';
const imeiExists = 'ImeiNo Already Exist';
const simExists = 'SimNo Already Exist';
const simNotAvailable = 'SimNo Not Available';
const imeiAndSimExist = 'SimNo Already Exist and ImeiNo Already Exist';
const companyNameTaken = 'Company Name is used by Another Person';

describe('the check of company, IMEI and SIM', () => {
  it.each([
    ['Ok', false, false, undefined],
    [['Ok'], false, true, undefined],
    [[companyExists, 'Ok'], true, false, undefined],
    [[companyExists, 'Ok'], false, false, companyNameTaken],
    [[imeiExists, 'Ok'], true, false, imeiExists],
    [[simExists, 'Ok'], true, false, simExists],
    [[companyExists, imeiExists, simExists], true, false, imeiAndSimExist],
    [[companyExists, simExists, 'Ok'], true, false, imeiAndSimExist],
    [[companyExists, imeiExists, 'Ok'], true, false, 'Company Name Already Available and ImeiNo Already Exist'],
    [[simNotAvailable, 'Ok'], false, false, 'Sim No / Serial No Invalid or SimNo Not Available'],
    [[simNotAvailable, 'Ok'], false, true, 'SimNo Not Available/SerialNo Not Available'],
    [[companyExists, simNotAvailable], true, false, simNotAvailable],
    [undefined, false, false, companyNameTaken],
    [['?'], false, true, 'check the given details'],
  ])('%o, own company %o, device in stock %o', (serverMessage, mayCompanyExist, isInStock, expectedError) => {
    expect(findRegistrationError(serverMessage, { mayCompanyExist, isInStock })).toBe(expectedError);
  });
});

it.each([
  ['sunil', 'sunil'],
  ['Sunil Transport', 'sunil'],
  [' sunil TRANSPORT ', 'sunil'],
  // An ID takes precedence over a name.
  ['metro', 'metro'],
  // Several companies share this name, so it doesn't identify any of them.
  ['City Cabs', 'City Cabs'],
  // IDs are case-sensitive, and no company has this name.
  ['SUNIL', 'SUNIL'],
  // The company with this name isn't in the list of IDs.
  ['Valley Tours', 'Valley Tours'],
  ['', ''],
])('the text "%s" stands for the company "%s"', (enteredText, expectedId) => {
  const companyIds = ['sunil', 'metro', 'm2', 'c1', 'c2', 'nameless'];
  const companyNames = new Map([
    ['sunil', 'Sunil Transport'],
    ['metro', 'Metro Bus'],
    ['m2', 'Metro'],
    ['c1', 'City Cabs'],
    ['c2', 'City Cabs'],
    ['nameless', ''],
    ['unlisted', 'Valley Tours'],
  ]);
  expect(findCompanyId(enteredText, companyIds, companyNames)).toBe(expectedId);
});

it('a new company needs all entries, and valid ones', () => {
  const validCustomer = {
    ...emptyCustomer,
    password: 'secret',
    contact: '9000000077',
    email: 'a@b',
    address1: '4 Mill Lane',
    city: 'Ooty',
  };
  expect(findCompanyError(validCustomer)).toBeUndefined();
  expect(findCompanyError({ ...validCustomer, password: '' })).toContain('Avoid empty Fields');
  expect(findCompanyError(validCustomer, false)).toContain('Avoid empty Fields');
  for (const invalidEntry of [{ contact: '900000007' }, { city: 'O' }, { password: 'se cret' }, { email: 'a@' }]) {
    expect(findCompanyError({ ...validCustomer, ...invalidEntry })).toContain('Contact Number should be 10 digits');
  }
});

it.each([
  [new Date(2024, 9, 5), '2025-10-4'],
  [new Date(2024, 2, 1), '2025-2-28'],
  [new Date(2024, 1, 29), '2025-2-28'],
  [new Date(2025, 0, 1), '2025-12-31'],
])('a year from %o ends the day before', (today, lastDay) => {
  expect(getUserExpiryDate(today)).toBe(lastDay);
});

it('the record of a new vehicle lists the fleet managers who may not see it', () => {
  const customer = { ...emptyCustomer, companyName: 'acme' };
  const record = buildNewVehicle(customer, emptyVehicle, 'acme100', { asksForOdometer: false }, [
    'NoFleet',
    'ops1',
    'acme',
  ]);
  expect(record).toMatchObject({ fleetUser: 'acme-ca,acme', emailId: 'ops1' });
  expect(record.odometer).toBeUndefined();
});
