import { getLastDayOfTerm } from '@app/services/dates';
import type { CompanyUser } from '@app/services/server/user-change';
import type { DealerLogin } from '@app/services/session/login-response';
import { manufacturer } from '@app/services/session/manufacturer';
import { edition } from '@env/editions';
import { environment } from '@env/environment';

/**
 * What the user enters for a company. Users who sign up by phone enter a first name instead of name, login and
 * password.
 */
export interface CompanyFormValue {
  /** Whether the company exists already. It then keeps its id and name. */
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

/** The records that create a company, its fleet manager and its administrator. Their fields differ between screens. */
export interface CompanyRecords {
  query: { providerName: string; companyid: string };
  company: Company;
  manager: CompanyUser;
  administrator: { userId: string; [field: string]: string };
  /** Replaces the default message if another company has the id. */
  idTakenMessage?: string;
  /** Called with the company's id on the server, for a new company and for an existing one. */
  onCompanyIdKnown?: (companyId: string) => void;
}

type CompanyProvider = Pick<DealerLogin, 'companyId' | 'companySuffix'>;

export const timeZonesByCountry: Record<string, string | undefined> = {
  India: 'Asia/Kolkata',
  'Saudi Arabia': 'Asia/Riyadh',
};

/** Whether users log in with a code sent to their phone. The company's id then serves as all its passwords. */
export const usesPhoneLogin = () => edition().login === 'phoneCode';

export const getAdministratorId = (companyId: string) => (usesPhoneLogin() ? companyId : `${companyId}-ca`);

/**
 * Returns the first password of a new company: the one in the deployment's settings, or `fallback` if there is none or
 * users log in by phone.
 */
export function getConfiguredPassword({ fallback }: { fallback?: string }) {
  const configuredPassword = usesPhoneLogin() ? undefined : environment.companyPassword;
  return configuredPassword || fallback || undefined;
}

interface CompanyDetails {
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

/** Returns the company record that the server stores. `region` is the time zone, if it is known for the country. */
export const toCompanyRecord = (company: CompanyDetails, countryCode?: string) => ({
  password: company.password,
  companyName: company.name,
  address: company.address,
  city: company.city,
  region: timeZonesByCountry[company.country],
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
 * Returns how the company and its fleet manager log in. If users log in by phone, the phone number of a new company is
 * its id and name, and the id is the password.
 */
function getAccount({ exists, companyName, loginId, password, firstName, contactNo }: CompanyFormValue) {
  if (!usesPhoneLogin()) return { id: loginId, name: companyName, firstName: companyName, password };
  const id = exists ? loginId : contactNo;
  const name = exists ? companyName : contactNo;
  return { id, name, firstName, password: id };
}

/**
 * Builds the records that create a company. If users log in by phone, the company belongs to the manufacturer;
 * otherwise it belongs to the dealer.
 */
export function buildCompanyRecords(
  formValue: CompanyFormValue,
  countryCode?: string,
  dealer: CompanyProvider = manufacturer,
) {
  const { contactNo, email, address, city } = formValue;
  const { id, name, firstName, password } = getAccount(formValue);
  const provider = usesPhoneLogin() ? manufacturer : dealer;
  const company = { ...formValue, id, name, firstName, password: getConfiguredPassword({ fallback: password }) };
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
    userExpiryDate: getUserExpiryDate(),
    companyId: id,
    branchID: id,
    applicationType: 'false',
  };
  const administrator = {
    companyname: firstName,
    companyId: id,
    userId: getAdministratorId(id),
    fmid: id,
    email,
    contact: contactNo,
    password,
    suffix: provider.companySuffix,
  };
  return {
    query: { providerName: provider.companyId, companyid: id },
    company: toCompanyRecord(company, countryCode),
    manager,
    administrator,
  } satisfies CompanyRecords;
}

/** Returns the last day of a year that starts today. The server expects the date without leading zeros. */
export function getUserExpiryDate(today = new Date()) {
  const lastDay = getLastDayOfTerm(today);
  return [lastDay.getFullYear(), lastDay.getMonth() + 1, lastDay.getDate()].join('-');
}
