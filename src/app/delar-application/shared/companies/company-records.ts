import { lastDayOfTerm } from '@app/services/dates';
import type { NewUser } from '@app/services/server/user-change';
import type { DealerLogin } from '@app/services/session/login-response';
import { manufacturer } from '@app/services/session/manufacturer';
import { edition } from '@env/editions';
import { environment } from '@env/environment';

/** What is entered of a company. Who signs up with a phone has a first name in place of name, login and password. */
export interface CompanyEntry {
  /** Whether there is the company already, which keeps its id and name then. */
  exists?: boolean;
  companyName: string;
  loginId: string;
  password: string;
  firstName: string;
  contactNo: string;
  email: string;
  address: string;
  city: string;
  country: string;
}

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

type Dealer = Pick<DealerLogin, 'companyId' | 'companySuffix'>;

/** By country. */
export const timeZones: Record<string, string | undefined> = { India: 'Asia/Kolkata', 'Saudi Arabia': 'Asia/Riyadh' };

/** Whether people log in with a code. Then a company's id stands in for its password and those of its users. */
export const byPhone = () => edition().login === 'phoneCode';

/** Who administers a company, by its id. */
export const administratorOf = (companyId: string) => (byPhone() ? companyId : `${companyId}-ca`);

/**
 * New companies begin with the installation's password. Where there is none, or people log in with a code, they begin
 * with their manager's.
 */
export const initialPassword = (ofManager?: string) =>
  (!byPhone() && environment.companyPassword) || ofManager || undefined;

interface ProvidedCompany {
  id: string;
  name: string;
  firstName: string;
  password?: string;
  contactNo: string;
  email: string;
  address: string;
  city: string;
  country: string;
}

/** The company as it stands with its provider. A country without a time zone of its own sends none. */
export const providedCompany = (company: ProvidedCompany, countryCode?: string) => ({
  password: company.password,
  companyName: company.name,
  address: company.address,
  city: company.city,
  region: timeZones[company.country],
  countryCode,
  companyAdminID: '',
  firstName: company.firstName || undefined,
  contactNo: company.contactNo,
  branchID: company.id,
  emailId: company.email,
  emailID: company.email,
  companyID: company.id,
});

/**
 * Who logs in with a phone has his first number for the company's id, both users and their password, and belongs to the
 * maker; all others belong to their dealer.
 */
export function companyRecords(entry: CompanyEntry, countryCode?: string, dealer: Dealer = manufacturer) {
  const { contactNo, email, address, city } = entry;
  const provider = byPhone() ? manufacturer : dealer;
  const isNewAccount = byPhone() && !entry.exists;
  const id = isNewAccount ? contactNo : entry.loginId;
  const name = isNewAccount ? contactNo : entry.companyName;
  const firstName = byPhone() ? entry.firstName : entry.companyName;
  const password = byPhone() ? id : entry.password;
  const manager = {
    userName: id,
    password,
    firstName,
    categoryrole: 'FleetManager',
    userCity: city,
    contactNo,
    useraddress1: address,
    useraddress2: ' ',
    userCountry: countryCode,
    emailId: email,
    emailID: email,
    userExpiryDate: expiryDate(),
    companyId: id,
    branchID: id,
    applicationType: 'false',
  };
  return {
    query: { providerName: provider.companyId, companyid: id },
    company: providedCompany({ ...entry, id, name, firstName, password: initialPassword(password) }, countryCode),
    manager,
    administrator: {
      companyname: firstName,
      companyId: id,
      userId: administratorOf(id),
      fmid: id,
      email,
      contact: contactNo,
      password,
      suffix: provider.companySuffix,
    },
  } satisfies CompanyRecords;
}

/** The last day of a year that begins today, without leading zeros, as the server reads it. */
export function expiryDate(today = new Date()) {
  const last = lastDayOfTerm(today);
  return [last.getFullYear(), last.getMonth() + 1, last.getDate()].join('-');
}
