import type { NewUser } from '@app/services/server/user-change';
import type { ListedCompany } from '../dealers/dealer-lists';

export interface Company {
  companyID: string;
  companyName: string;
  contactNo: string;
}

/** What the three steps send. Screens write the records differently, and the servers know them all. */
export interface CompanyRecords {
  query: { providerName: string; companyid: string };
  company: Company;
  manager: NewUser;
  administrator: { userId: string; [field: string]: string };
  /** Said when somebody has the company's id. */
  taken?: string;
  /** Told the id that the server has for the company, be it new or somebody's. */
  known?: (companyId: string) => void;
}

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
