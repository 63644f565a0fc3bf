import type { ListedCompany } from '../dealers/dealer-lists';
import type { Company } from './company-records';

/**
 * The steps in creating a company with its users, by the values that the session stores. A step is "sent" until its
 * response arrives. If the response is lost, the server may still have carried out the step.
 */
export const creationSteps = {
  companySent: 'maybe company',
  companyCreated: 'company',
  managerSent: 'maybe manager',
  managerCreated: 'manager',
  administratorSent: 'maybe administrator',
} as const;
export type CreationStep = (typeof creationSteps)[keyof typeof creationSteps];

export const isCompanyCreated = (lastStep?: CreationStep) => !!lastStep && lastStep !== creationSteps.companySent;
export const hasFleetManager = (lastStep?: CreationStep) =>
  lastStep === creationSteps.managerCreated || lastStep === creationSteps.administratorSent;

/**
 * Derives whether a company still lacks users. `lastStep` is the last step of its creation in this tab. `'unsure'`
 * means that the response for the fleet manager was lost, so the existing one may have been created here or elsewhere.
 */
export function deriveCompletionStatus(companyId: string, lastStep: CreationStep, managerNames: readonly string[]) {
  if (!managerNames.length) return 'unfinished';
  // The fleet manager that this app creates for a company has the company's id as user name.
  const hasOtherManager = managerNames.some(name => name !== companyId);
  if (hasOtherManager) return 'finished';
  if (hasFleetManager(lastStep)) return 'unfinished';
  return lastStep === creationSteps.managerSent ? 'unsure' : 'finished';
}

/**
 * Whether a company in the server's list is the one in the form. Both must have the same id. If this tab started the
 * creation, the user may have edited the name or the contact number since, so only one of the two must match, and
 * neither once the company is known to exist. Otherwise both must match.
 */
export function isSameCompany(listed: ListedCompany, company: Company, lastStep?: CreationStep) {
  if (listed.companyId !== company.companyID) return false;
  const hasSameName = listed.companyName === company.companyName;
  const hasSameNumber = listed.contact === company.contactNo;
  const wasStartedHere = !!lastStep;
  if (!wasStartedHere) return hasSameName && hasSameNumber;
  return isCompanyCreated(lastStep) || hasSameName || hasSameNumber;
}

/**
 * Whether a contact number that the server has refused as taken belongs to the company in the form, which an earlier
 * attempt may have created.
 */
export function isNumberOfCompany(company: Company, companies: readonly ListedCompany[], lastStep?: CreationStep) {
  const { contactNo } = company;
  const ownCompany = companies.find(listed => isSameCompany(listed, company, lastStep));
  if (ownCompany?.contact === contactNo) return true;

  // Some servers don't list companies that lack users, or omit their number. If no listed company has the taken number,
  // it belongs to the one that was created here.
  const hasOtherNumber = !!ownCompany?.contact;
  const isNumberListed = companies.some(({ contact }) => contact === contactNo);
  return isCompanyCreated(lastStep) && !hasOtherNumber && !isNumberListed;
}
