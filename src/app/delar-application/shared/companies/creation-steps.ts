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
 * Whether a company in the server's list is the one in the form. If its creation was started here, its name or number
 * may have been edited since, so one of them is enough.
 */
export function isSameCompany(listed: ListedCompany, company: Company, lastStep?: CreationStep) {
  if (listed.companyId !== company.companyID) return false;
  const hasSameName = listed.companyName === company.companyName;
  const hasSameNumber = listed.contact === company.contactNo;
  const wasStartedHere = !!lastStep;
  if (!wasStartedHere) return hasSameName && hasSameNumber;
  return isCompanyCreated(lastStep) || hasSameName || hasSameNumber;
}
