import { post } from './request';

/** A user of a company, as a new one is sent. */
export interface NewUser {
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

/** Changes a user to what a new one would be sent as; the server knows most fields by other names then. */
export const userChange = (user: NewUser) =>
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
    fax: user.emailId,
    userPrivileges: 'Level1',
    companyId: user.companyId,
    branchId: user.companyId,
    applicationType: 'false',
    oldCategoryRole: user.categoryrole,
  });
