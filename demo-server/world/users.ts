import type { Company, User, UserDetails, World } from '../world.ts';

/** The details of all users who have not entered others. */
export const defaultUserDetails: UserDetails = {
  firstName: 'Asha',
  lastName: 'Rao',
  addressLine1: '14 Market Road',
  addressLine2: 'Tulsihalli',
  addressCity: 'Bengaluru',
  countryCode: 'IN',
};

export const getUserDetails = ({ details }: User): UserDetails => ({ ...defaultUserDetails, ...details });

/** Returns the phone number that dealers see for a customer. */
export const getContactNumber = (company?: Company) => company?.phone ?? company?.users[0]?.mobileNo ?? '';

export const getLogoPath = (companyId: string, world: World) =>
  world.company(companyId)?.logo ?? `/files/logo/${companyId}`;
