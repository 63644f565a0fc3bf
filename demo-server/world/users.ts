import type { Company, User, UserDetails, World } from '../world.ts';

export const defaultDetails: UserDetails = {
  firstName: 'Asha',
  lastName: 'Rao',
  addressLine1: '14 Market Road',
  addressLine2: 'Tulsihalli',
  addressCity: 'Bengaluru',
  countryCode: 'IN',
};

export const detailsOf = ({ details }: User): UserDetails => ({ ...defaultDetails, ...details });

/** The number that dealers have of a customer. */
export const contactNumberOf = (company?: Company) => company?.phone ?? company?.users[0]?.mobileNo ?? '';

export const logoPathOf = (companyId: string, world: World) => world.company(companyId)?.logo ?? `/files/logo/${companyId}`;
