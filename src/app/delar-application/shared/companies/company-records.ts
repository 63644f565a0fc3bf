import { getLastDayOfTerm } from '@app/services/dates';
import type { CompanyUser } from '@app/services/server/user-change';
import type { DealerLogin } from '@app/services/session/login-response';
import { manufacturer } from '@app/services/session/manufacturer';
import { edition } from '@env/editions';
import { environment } from '@env/environment';

/**
 * Form values for a company. Users who sign up by phone enter a first name instead of a company name, login and
 * password.
 */
export interface CompanyFormValue {
  /**
   * Whether the company already exists. With phone login, an existing company keeps its ID and name, while a new one
   * uses its phone number for both.
   */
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

/**
 * The records needed to create a company with its fleet manager and administrator. Their exact fields depend on the
 * screen.
 */
export interface CompanyRecords {
  query: { providerName: string; companyid: string };
  company: Company;
  manager: CompanyUser;
  administrator: { userId: string; [field: string]: string };
  /** Shown instead of the default message if another company already has this ID. */
  idTakenMessage?: string;
  /**
   * Called once we know the company's ID, before its users are created. This also happens if an earlier attempt already
   * created the company, or if the server refuses the ID because it's taken. Not called if the server's response leaves
   * out the ID.
   */
  onCompanyIdKnown?: (companyId: string) => void;
}

type CompanyProvider = Pick<DealerLogin, 'companyId' | 'companySuffix'>;

export const timeZonesByCountry: Record<string, string | undefined> = {
  India: 'Asia/Kolkata',
  'Saudi Arabia': 'Asia/Riyadh',
};

/**
 * Whether users log in with a code sent to their phone. If so, a company's ID doubles as the password for the accounts
 * that we create along with it.
 */
export const usesPhoneLogin = () => edition().login === 'phoneCode';

export const getAdministratorId = (companyId: string) => (usesPhoneLogin() ? companyId : `${companyId}-ca`);

/**
 * Returns a company's initial password, which we also send when editing the company. It's the one configured for this
 * deployment, or `fallback` if none is configured or users log in by phone.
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

/**
 * Builds the company record that the server stores. `region` is the time zone, or `undefined` if `timeZonesByCountry`
 * doesn't list the country.
 */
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
 * Derives the account's ID, name and password from the form. With phone login, a new company's phone number serves as
 * its ID and name, and the ID is also the password.
 */
function getAccount({ exists, companyName, loginId, password, firstName, contactNo }: CompanyFormValue) {
  if (!usesPhoneLogin()) return { id: loginId, name: companyName, firstName: companyName, password };
  const id = exists ? loginId : contactNo;
  const name = exists ? companyName : contactNo;
  return { id, name, firstName, password: id };
}

/**
 * Builds the records for creating or updating a company. The company belongs to the manufacturer if users log in by
 * phone, and to the dealer otherwise.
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

/**
 * Returns the last day of a one-year term that starts today, such as "2026-3-24". The server expects no leading zeros.
 */
export function getUserExpiryDate(today = new Date()) {
  const lastDay = getLastDayOfTerm(today);
  return [lastDay.getFullYear(), lastDay.getMonth() + 1, lastDay.getDate()].join('-');
}
