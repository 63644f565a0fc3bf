import { expect, it } from 'vitest';
import { companyRecords } from './company-records';
import { nextStep, Progress, Step } from './company-steps';

const entry = { companyName: 'Golf Cabs', loginId: 'golf', password: 'golf-1', contactNo: '9000000083' };
const records = companyRecords({ ...entry, firstName: '', email: '', address: '', city: '', country: '' });

const lost = { isOpen: true };
const company = { record: records.company, isOpen: false };
const manager = { record: records.manager, isOpen: false };
/** As typed at another time. */
const other = { record: {}, isOpen: false };
const begun = { company, managers: [] };
const hasManager = { company, manager, managers: ['golf'] };

it.each<[string, Partial<Progress>, Step | undefined]>([
  ['a new company', {}, 'addCompany'],
  ['one whose answer was lost', { company: lost, manager }, 'addCompany'],
  ['one whose fleet managers are not known', { company, manager }, 'findManagers'],
  ['one without users', begun, 'addManager'],
  ['one that got its fleet manager elsewhere', { company, managers: ['golf'] }, 'refuse'],
  ['one that got another fleet manager', { ...hasManager, managers: ['golf', 'asha'] }, 'refuse'],
  ['one whose fleet manager never arrived', { ...begun, manager: lost }, 'addManager'],
  ['one whose fleet manager may be from here', { ...hasManager, manager: lost }, 'askWhoseManager'],
  ['one whose fleet manager was typed otherwise', { ...hasManager, manager: other }, 'changeManager'],
  ['one that was typed otherwise itself', { ...hasManager, company: other }, 'changeCompany'],
  ['one with a fleet manager', hasManager, 'addAdministrator'],
  ['one whose administrator may be there', { ...hasManager, administrator: lost }, 'addAdministrator'],
  ['one whose administrator was typed otherwise', { ...hasManager, administrator: other }, 'changeAdministrator'],
  ['one that is as typed', { ...hasManager, administrator: manager }, undefined],
])('goes on with %s', (_, progress, step) => {
  expect(nextStep({ companyId: 'golf', managerName: 'golf', ...progress }, records)).toBe(step);
});
