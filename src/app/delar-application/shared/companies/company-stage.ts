import type { ListedCompany } from '../dealers/dealer-lists';
import type { Company } from './company-records';

/**
 * The last step in creating a company that still lacks users. "maybe" marks a step whose response was lost, or is still
 * pending: the server may have carried it out.
 */
export type CreationStage = 'maybe company' | 'company' | 'maybe manager' | 'manager' | 'maybe administrator';

export const isCompanyCreated = (stage?: CreationStage) => !!stage && stage !== 'maybe company';
export const hasFleetManager = (stage?: CreationStage) => stage === 'manager' || stage === 'maybe administrator';

/**
 * Whether a company in the server's list is the one in the form. If its creation was started here, its name or number
 * may have been edited since, so one of them is enough.
 */
export function isSameCompany(listed: ListedCompany, company: Company, stage?: CreationStage) {
  if (listed.companyId !== company.companyID) return false;
  const hasSameName = listed.companyName === company.companyName;
  const hasSameNumber = listed.contact === company.contactNo;
  const wasStartedHere = !!stage;
  if (!wasStartedHere) return hasSameName && hasSameNumber;
  return isCompanyCreated(stage) || hasSameName || hasSameNumber;
}
