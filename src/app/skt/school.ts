import type { User } from '@app/services/session/session';

/** Identifies the school in requests that expect `schoolId`. For those that expect `companyId`, use `getCompanyIds`. */
export const getSchoolIds = ({ companyId }: User) => ({ schoolId: companyId, branchId: companyId });

/** Identifies the school in requests that expect `companyId`. */
export const getCompanyIds = ({ companyId }: User) => ({ companyId, branchId: companyId });
