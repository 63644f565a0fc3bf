import type { ListedCompany } from '../dealers/dealer-lists';
import type { Company } from './company-records';

/** How far a company has come that still lacks users. After "maybe" nobody knows, since an answer was lost. */
export type Stage = 'maybe company' | 'company' | 'maybe manager' | 'manager' | 'maybe administrator';

export const wasMade = (stage?: Stage) => !!stage && stage !== 'maybe company';
export const hasManager = (stage?: Stage) => stage === 'manager' || stage === 'maybe administrator';

/** Whether a listed company is the one that is typed. One that was begun here may have been typed otherwise then. */
export function isOwn(listed: ListedCompany, company: Company, stage?: Stage) {
  if (listed.companyId !== company.companyID) return false;
  const [hasName, hasNumber] = [listed.companyName === company.companyName, listed.contact === company.contactNo];
  if (!stage) return hasName && hasNumber;
  return wasMade(stage) || hasName || hasNumber;
}
