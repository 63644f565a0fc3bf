import type { NewUser } from '@app/services/server/user-change';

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

/** A record as it was sent last, if that is known. Until the server has answered, it is open whether it arrived. */
interface Sent<T> {
  record?: Partial<T>;
  isOpen: boolean;
}

/** How far a company has come that still lacks users. */
export interface Progress {
  /** The server's id for it. */
  companyId: string;
  /** Its fleet manager's name, if he was made here. */
  managerName: string;
  company?: Sent<Company>;
  /** Whether the server has said that the company was made here. */
  isMade?: boolean;
  manager?: Sent<NewUser>;
  administrator?: Sent<NewUser>;
  /** Whom the server had as its fleet managers when somebody pressed the button. */
  managers?: readonly string[];
}

export type Step =
  | 'addCompany'
  | 'findManagers'
  | 'refuse'
  | 'askWhoseManager'
  | 'addManager'
  | 'changeManager'
  | 'changeCompany'
  | 'addAdministrator'
  | 'changeAdministrator';

/**
 * Whether somebody has finished the company elsewhere: then it has a fleet manager who was not made here. After a lost
 * answer nobody can tell.
 */
export function standing({ manager, managerName, managers = [] }: Progress) {
  if (!managers.length) return 'begun';
  if (!manager || managers.some(name => name !== managerName)) return 'finished';
  return manager.isOpen ? 'unsure' : 'begun';
}

/** What comes next for a company; nothing when all is as typed. Whatever is finished elsewhere is never changed. */
export function nextStep(begun: Progress, { company, manager }: CompanyRecords): Step | undefined {
  if (!begun.company || begun.company.isOpen) return 'addCompany';
  if (!begun.managers) return 'findManagers';
  if (standing(begun) === 'finished') return 'refuse';
  if (standing(begun) === 'unsure') return 'askWhoseManager';
  if (!begun.manager || begun.manager.isOpen) return 'addManager';
  if (!isSame(begun.manager.record, manager)) return 'changeManager';
  if (!isSame(begun.company.record, company)) return 'changeCompany';
  if (!begun.administrator || begun.administrator.isOpen) return 'addAdministrator';
  return isSame(begun.administrator.record, manager) ? undefined : 'changeAdministrator';
}

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);
