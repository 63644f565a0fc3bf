import type { ListedCompany } from '../dealers/dealer-lists';
import type { Company } from './company-records';

/**
 * Steps in creating a company and its users, with the values we store in the session. A step counts as "sent" until its
 * response arrives. If the response gets lost, the server may have carried out the step anyway.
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
 * Works out whether a company still needs users. `lastStep` is how far this tab got with creating it. `'unsure'` means
 * that a response got lost, so we can't tell whether the existing fleet manager was created here or elsewhere.
 */
export function deriveCompletionStatus(companyId: string, lastStep: CreationStep, managerNames: readonly string[]) {
  if (!managerNames.length) return 'unfinished';
  // When we create a company's fleet manager, we use the company ID as the user name.
  const hasOtherManager = managerNames.some(name => name !== companyId);
  if (hasOtherManager) return 'finished';
  if (hasFleetManager(lastStep)) return 'unfinished';
  return lastStep === creationSteps.managerSent ? 'unsure' : 'finished';
}

/**
 * Whether a company in the server's list is the one in the form. The IDs must match, and normally the name and contact
 * number too. But if this tab started creating the company, the user may have edited either of them since, so one match
 * is enough. Once we know the company was created, the ID alone will do.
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
 * Whether a contact number that the server rejected as taken belongs to the company in the form. This can happen if an
 * earlier attempt already created the company.
 */
export function isNumberOfCompany(company: Company, companies: readonly ListedCompany[], lastStep?: CreationStep) {
  const { contactNo } = company;
  const ownCompany = companies.find(listed => isSameCompany(listed, company, lastStep));
  if (ownCompany?.contact === contactNo) return true;

  // Some servers don't list companies without users, or leave out their number. So if we know that this company was
  // created, we assume that the number belongs to it, unless the list says otherwise.
  const hasOtherNumber = !!ownCompany?.contact;
  const isNumberListed = companies.some(({ contact }) => contact === contactNo);
  return isCompanyCreated(lastStep) && !hasOtherNumber && !isNumberListed;
}
