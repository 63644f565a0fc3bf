import { post } from './request';

/** A company's user. The keys are the ones that the server expects when a user is added. */
export interface CompanyUser {
  userName: string;
  password: string;
  firstName: string;
  categoryrole: string;
  useraddress1: string;
  useraddress2: string;
  userExpiryDate?: string;
  userCity: string;
  contactNo: string;
  userCountry?: string;
  emailId: string;
  companyId: string;
}

/**
 * Builds the request that updates a user. Many keys differ from the ones that the server expects when a user is added.
 */
export const buildUserUpdateRequest = (user: CompanyUser) =>
  post('/user/update/user', {
    userName: user.userName,
    pwd: user.password,
    firstName: user.firstName,
    categoryrole: user.categoryrole,
    addressLine1: user.useraddress1,
    addressLine2: user.useraddress2,
    userExpiryDate: user.userExpiryDate,
    addressCity: user.userCity,
    contact: user.contactNo,
    countryCode: user.userCountry,
    // The server stores the e-mail address under this key.
    fax: user.emailId,
    userPrivileges: 'Level1',
    companyId: user.companyId,
    branchId: user.companyId,
    applicationType: 'false',
    // The server also expects the previous role. Users can't change roles in the app, so we send the same one.
    oldCategoryRole: user.categoryrole,
  });
