import type { Company, User, UserDetails, World } from '../world.ts';

/** Placeholders for details that a user hasn't entered. */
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

/** Returns the path of a company's uploaded logo, or of a sample logo if it hasn't uploaded one. */
export const getLogoPath = (companyId: string, world: World) =>
  world.company(companyId)?.logo ?? `/files/logo/${companyId}`;
