import type { User } from '@app/services/session/session';

/** Returns the keys that identify the school in a request. Some requests expect those of `getCompanyIds` instead. */
export const getSchoolIds = ({ companyId }: User) => ({ schoolId: companyId, branchId: companyId });
export const getCompanyIds = ({ companyId }: User) => ({ companyId, branchId: companyId });
