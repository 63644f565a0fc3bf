import { expect, it } from 'vitest';
import type { ListedCompany } from '../dealers/dealer-lists';
import { CreationStep, creationSteps, deriveCompletionStatus, isNumberOfCompany } from './creation-steps';

const { companySent, companyCreated, managerSent, managerCreated } = creationSteps;

it.each<[string, CreationStep, string[], string]>([
  ['no fleet manager', companyCreated, [], 'unfinished'],
  ['the fleet manager that this app has created', managerCreated, ['south'], 'unfinished'],
  ['a fleet manager that this app may have created', managerSent, ['south'], 'unsure'],
  ['a fleet manager, although this app has not created any', companyCreated, ['south'], 'finished'],
  ['a fleet manager with another name', managerCreated, ['south', 'maya'], 'finished'],
])('the creation of a company with %s, after the step "%s"', (_, lastStep, managerNames, status) => {
  expect(deriveCompletionStatus('south', lastStep, managerNames)).toBe(status);
});

const company = { companyID: 'south', companyName: 'South', contactNo: '98' };
const listedCompany = { companyId: 'south', companyName: 'South', contact: '98' };
const otherCompany = { companyId: 'north', companyName: 'North', contact: '97' };

it.each<[string, CreationStep | undefined, ListedCompany[], boolean]>([
  ['the company is listed with the number', undefined, [otherCompany, listedCompany], true],
  ['the company is listed with another number', companyCreated, [{ ...listedCompany, contact: '96' }], false],
  ['the company is listed without a number', companyCreated, [{ ...listedCompany, contact: undefined }], true],
  ['the company was created here, and is not listed', companyCreated, [otherCompany], true],
  ['the company may have been created here, and is not listed', companySent, [otherCompany], false],
  [
    'the company was created here, but another one has the number',
    companyCreated,
    [{ ...otherCompany, contact: '98' }],
    false,
  ],
])('a taken contact number: %s', (_, lastStep, companies, belongsToCompany) => {
  expect(isNumberOfCompany(company, companies, lastStep)).toBe(belongsToCompany);
});
