import type { Company, User, UserDetails, World } from '../world.ts';

export const anybody: UserDetails = {
  firstName: 'Asha',
  lastName: 'Rao',
  addressLine1: '14 Market Road',
  addressLine2: 'Tulsihalli',
  addressCity: 'Bengaluru',
  countryCode: 'IN',
};

export const detailsOf = ({ details }: User): UserDetails => ({ ...anybody, ...details });

/** The number that dealers have of a customer. */
export const contactOf = (company?: Company) => company?.phone ?? company?.users[0]?.mobileNo ?? '';

export const logoOf = (companyId: string, world: World) => world.company(companyId)?.logo ?? `/files/logo/${companyId}`;
